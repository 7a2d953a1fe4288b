namespace custom_proto;

/// <summary>A message whose body has a format of its own.</summary>
public abstract class Message
{
    public abstract void decode(byte[] buffer, int offset, int length);
}

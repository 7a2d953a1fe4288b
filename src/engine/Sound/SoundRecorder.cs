/*
 * Writes stereo output to a WAV file as 16-bit samples. The constructor writes a header with a
 * data length of 0 and registers the recorder in Mixer.Recorder; Take then appends samples, and
 * Dispose goes back to write the header again with the real length. A lock keeps Take and Dispose
 * apart, and samples that arrive after closing are dropped.
 */
using System.Runtime.InteropServices;

namespace Zorth.Engine;

/// <summary>Records the played sound to a WAV file, until it is disposed of.</summary>
public sealed class SoundRecorder : IDisposable
{
    private readonly BinaryWriter m_writer;
    private readonly Lock m_lock = new();
    private short[] m_samples = [];
    private bool m_closed;

    public SoundRecorder(string path)
    {
        m_writer = new BinaryWriter(File.Create(path));
        WriteHeader(0);
        Mixer.Recorder = this;
    }

    private void WriteHeader(int bytes)
    {
        const int Channels = 2, Frame = Channels * sizeof(short);
        m_writer.Write("RIFF"u8);
        // The RIFF size leaves out its own first 8 bytes: of the 44 header bytes 36 count, plus
        // the data.
        m_writer.Write(36 + bytes);
        m_writer.Write("WAVEfmt "u8);
        m_writer.Write(16);
        m_writer.Write((short)1);
        m_writer.Write((short)Channels);
        m_writer.Write(Synth.Rate);
        m_writer.Write(Synth.Rate * Frame);
        m_writer.Write((short)Frame);
        m_writer.Write((short)16);
        m_writer.Write("data"u8);
        m_writer.Write(bytes);
    }

    internal void Take(ReadOnlySpan<float> output)
    {
        lock (m_lock)
        {
            if (m_closed)
                return;
            if (m_samples.Length < output.Length)
                m_samples = new short[output.Length];
            for (var i = 0; i < output.Length; i++)
                m_samples[i] = (short)(output[i] * 32767);
            m_writer.Write(MemoryMarshal.AsBytes(m_samples.AsSpan(0, output.Length)));
        }
    }

    public void Dispose()
    {
        lock (m_lock)
        {
            // A second call must not clear Mixer.Recorder, which may hold a newer recorder by
            // then.
            if (m_closed)
                return;
            m_closed = true;
            Mixer.Recorder = null;
            var bytes = (int)Math.Min(int.MaxValue, m_writer.BaseStream.Length - 44);
            m_writer.Seek(0, SeekOrigin.Begin);
            WriteHeader(bytes);
            m_writer.Dispose();
        }
    }
}

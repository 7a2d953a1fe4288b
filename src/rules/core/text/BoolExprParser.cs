/*
 * Turns a text into a tree of Var, Not, And and Or by recursive descent. ParseAll starts ParseAnd,
 * which reads its operands through ParseOr, which reads its own through ParseTerm; a bracket leads
 * back to ParseAnd. They share the position m_pos, and a null result passes failure up to
 * ParseAll. Position and level count are never reset, so a Parser serves for one ParseAll only.
 */
using Zorth.Engine;

namespace Zorth;

public abstract partial class BoolExpr
{
    private struct Parser(string str, IReadOnlyDictionary<string, ulong>? flagmap)
    {
        // Texts may come from outside. These keep the stack and the log small and are far beyond what 64 flags need.
        private const int LongestText = 10_000;
        /// <summary>
        /// Counts nested calls, not brackets: a lone name takes three levels and each pair of
        /// brackets three more, so 65 nested pairs still fit. Each further operand in a chain of
        /// &amp; adds one.
        /// </summary>
        private const int MostLevels = 200;

        private readonly string m_str = str;
        private readonly IReadOnlyDictionary<string, ulong>? m_flagmap = flagmap;
        private int m_pos;
        private int m_levels;
        private bool m_gaveUp;

        public BoolExpr? ParseAll()
        {
            if (m_str.Length > LongestText)
            {
                Log.Error($"Parse: the text is longer than {LongestText}");
                return null;
            }
            var e = ParseAnd();
            // Enter has already logged the reason, so the unread rest isn't reported as a second
            // error.
            if (m_gaveUp)
                return null;
            SkipSpace();
            if (m_pos == m_str.Length)
                return e;
            return Fail("could not parse entire string", 0);
        }

        private BoolExpr? ParseAnd()
        {
            var start = m_pos;
            if (!Enter())
                return null;
            var left = ParseOr();
            if (left != null && Take('&'))
            {
                // Recursion makes chains lean right: "a & b & c" becomes a & (b & c). As operands
                // come from ParseOr, "a | b & c" means (a | b) & c.
                var right = ParseAnd();
                left = right != null ? new And { Left = left, Right = right } : Fail("expected right side of &-expression", start);
            }
            return Leave(left, start);
        }

        private BoolExpr? ParseOr()
        {
            var start = m_pos;
            if (!Enter())
                return null;
            var left = ParseTerm();
            if (left != null && Take('|'))
            {
                var right = ParseOr();
                left = right != null ? new Or { Left = left, Right = right } : Fail("expected right side of |-expression", start);
            }
            return Leave(left, start);
        }

        private BoolExpr? ParseTerm()
        {
            var start = m_pos;
            if (!Enter())
                return null;
            BoolExpr? term = null;
            SkipSpace();
            if (m_pos == m_str.Length)
            {
                // The caller logs that the term is missing.
            }
            else if (Take('('))
            {
                term = ParseAnd();
                if (term != null && !Take(')'))
                    term = null;
            }
            else if (Take('~'))
            {
                term = ParseTerm() is { } inner ? new Not { Inner = inner } : Fail("expected term after ~", start);
            }
            else if (ParseName() is { } name)
            {
                // Without a map the flag is 0, which makes Evaluate(ulong) false for this name.
                term = new Var { Name = name, Flag = m_flagmap == null ? 0 : m_flagmap[name] };
            }
            else
            {
                Fail("expected identifier or expression", start);
            }
            return Leave(term, start);
        }

        private string? ParseName()
        {
            var end = m_pos;
            // A digit counts only after the first character: "A1" is a name, "1A" isn't.
            while (end < m_str.Length && (char.IsAsciiLetter(m_str[end]) || m_str[end] == '_' || end > m_pos && char.IsAsciiDigit(m_str[end])))
                end++;
            if (end == m_pos)
                return null;
            var name = m_str[m_pos..end];
            m_pos = end;
            return name;
        }

        private void SkipSpace()
        {
            while (m_pos < m_str.Length && char.IsWhiteSpace(m_str[m_pos]))
                m_pos++;
        }

        private bool Take(char sign)
        {
            SkipSpace();
            if (m_pos == m_str.Length || m_str[m_pos] != sign)
                return false;
            m_pos++;
            return true;
        }

        private bool Enter()
        {
            // A refused Enter has no matching Leave; the count then stays raised, but m_gaveUp
            // already ends the parse.
            if (++m_levels <= MostLevels || m_gaveUp)
                return !m_gaveUp;
            Log.Error($"Parse: more than {MostLevels} levels at position {m_pos}");
            m_gaveUp = true;
            return false;
        }

        private BoolExpr? Leave(BoolExpr? e, int start)
        {
            m_levels--;
            // Going back leaves the failed text unread, which is how ParseAll notices and logs an
            // unclosed "(a".
            if (e == null)
                m_pos = start;
            return e;
        }

        private BoolExpr? Fail(string reason, int start)
        {
            // Logs before m_pos is set back, so that the message shows where reading stopped.
            if (!m_gaveUp)
                Log.Error($"Parse: {reason} at position {m_pos} in \"{m_str}\"");
            m_pos = start;
            return null;
        }
    }
}

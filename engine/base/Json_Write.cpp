/*
 * Turns a Json into text by walking it from the top: Write picks the form for one value, and
 * WriteList calls back into it for whatever an array or object holds. All of them append to the
 * same string, Result, so the pieces have to be written in reading order. The two public functions
 * differ only in whether line breaks, indents and the space after a colon are added.
 */
#include "engine/base/Json.h"

#include "engine/base/Utf16.h"

#include <charconv>
#include <cmath>

namespace {

class Writer {
public:
    explicit Writer(bool withLines) : m_WithLines(withLines) {}

    std::string Result;

    void Write(const Json& value) {
        switch (value.GetKind()) {
        case Json::Kind::Null: Result += "null"; break;
        case Json::Kind::Bool: Result += value.Bool() ? "true" : "false"; break;
        case Json::Kind::Integer: Result += ToText(value.Integer()); break;
        case Json::Kind::Real: WriteReal(value.Real()); break;
        case Json::Kind::Text: WriteText(value.Text()); break;
        case Json::Kind::Array: WriteList('[', ']', value.Elements(), [this](const Json& element) { Write(element); }); break;
        case Json::Kind::Object:
            WriteList('{', '}', value.Members(), [this](const JsonMember& member) {
                WriteText(member.Name);
                Result += m_WithLines ? ": " : ":";
                Write(member.Value);
            });
            break;
        }
    }

private:
    template <class T, class F> void WriteList(char open, char close, std::span<const T> items, F write) {
        Result += open;
        ++m_Level;
        for (const T& item : items) {
            if (&item != items.data())
                Result += ',';
            BreakLine();
            write(item);
        }
        // Lowered before the break, so that the closing bracket lines up with the line that opened
        // the list. An empty list gets no break and stays "[]".
        --m_Level;
        if (!items.empty())
            BreakLine();
        Result += close;
    }

    void BreakLine() {
        if (m_WithLines)
            Result.append(1, '\n').append(m_Level * 4, ' ');
    }

    // The shortest form that reads back to the same value, and as a real again.
    void WriteReal(double value) {
        if (!std::isfinite(value))
            return WriteText(ToText(value));  // JSON has no numbers for infinity and NaN
        char text[32];
        // 32 characters are enough: the longest results, like -2.2250738585072014e-308, have 24.
        // 1.0 comes out as "1" and gets its ".0" below, while 1e+30 already shows that it is a
        // real.
        const std::string_view shortest(text, std::to_chars(text, text + sizeof text, value).ptr);
        Result += shortest;
        if (shortest.find_first_of(".e") == shortest.npos)
            Result += ".0";
    }

    // Copies each run of plain characters in one piece, then handles the character that ended it.
    // NextCharacter has to move byte past that character: nothing else does, and the loop wouldn't
    // end.
    void WriteText(std::string_view text) {
        Result += '"';
        for (std::size_t byte = 0; byte < text.size();) {
            const std::size_t plain = byte;
            while (byte < text.size() && IsPlain(text[byte]))
                ++byte;
            Result += text.substr(plain, byte - plain);
            if (byte < text.size())
                WriteSpecial(Utf16::NextCharacter(text, byte));
        }
        Result += '"';
    }

    // ASCII characters that are written as they are. On ARM, char has no sign: without the cast, bytes of longer characters would count.
    static bool IsPlain(char c) { return static_cast<signed char>(c) >= ' ' && c != '"' && c != '\\'; }

    void WriteSpecial(char32_t character) {
        switch (character) {
        case '"': Result += "\\\""; break;
        case '\\': Result += "\\\\"; break;
        case '\b': Result += "\\b"; break;
        case '\f': Result += "\\f"; break;
        case '\n': Result += "\\n"; break;
        case '\r': Result += "\\r"; break;
        case '\t':
            Result += "\\t";
            break;
            // Line ends in Unicode: a program that reads JSON by lines, or runs it as script code, would end the text there.
        case 0x85: Result += "\\u0085"; break;
        case 0x2028: Result += "\\u2028"; break;
        case 0x2029: Result += "\\u2029"; break;
        default:
            if (character >= ' ')
                return Utf16::AppendCharacter(Result, character);
            Result += character < 0x10 ? "\\u000" : "\\u001";
            Result += "0123456789abcdef"[character & 15];
        }
    }

    bool m_WithLines;
    std::size_t m_Level = 0;
};

}  // namespace

std::string Json::Write() const {
    Writer writer(false);
    writer.Write(*this);
    // Result is a member, so return would copy it without the move.
    return std::move(writer.Result);
}

std::string Json::WriteIndented() const {
    Writer writer(true);
    writer.Write(*this);
    return std::move(writer.Result);
}

#include "engine/base/Json.h"

#include "engine/base/Utf16.h"

#include <nlohmann/json.hpp>

#include <algorithm>
#include <charconv>
#include <memory>
#include <vector>

namespace {

constexpr std::size_t MaxDepth = 200;

// Takes the parser's events and puts the value together from the inside out.
class Reader {
public:
    Reader(std::string_view text, bool keepsDigits) : m_Text(text), m_KeepsDigits(keepsDigits) {}

    Json TakeResult() { return std::move(m_Values.front()); }

    bool null() { return Add(nullptr); }
    bool boolean(bool value) { return Add(value); }
    bool number_integer(std::int64_t value) { return Add(value); }
    bool number_unsigned(std::uint64_t value) { return m_KeepsDigits && value > INT64_MAX ? Add(ToText(value)) : Add(value); }
    bool number_float(double value, const std::string& digits) {
        return m_KeepsDigits && digits.find_first_not_of("-0123456789") == digits.npos ? Add(digits) : Add(value);
    }
    bool string(std::string& value) { return Add(std::string_view(value)); }
    bool binary(std::vector<std::uint8_t>&) { return false; }
    bool key(std::string& name) {
        m_Names.push_back(name);
        return true;
    }

    bool start_array(std::size_t) { return Begin(); }
    bool start_object(std::size_t) { return Begin(); }
    bool end_array() {
        const std::size_t first = End();
        Json array = Json::Array(std::span(m_Values).subspan(first, m_Count - first));
        m_Count = first;
        return Add(std::move(array));
    }
    bool end_object() {
        const std::size_t first = End(), count = m_Count - first, firstName = m_Names.size() - count;
        Json object = Json::Object();
        for (std::size_t i = 0; i < count; ++i)
            object.Set(m_Names[firstName + i], std::move(m_Values[first + i]));
        m_Count = first;
        m_Names.resize(firstName);
        return Add(std::move(object));
    }

    bool parse_error(std::size_t position, const std::string&, const nlohmann::json::exception& error) {
        // Only the reason: the parser's own words also name the position, and quote what may be secret.
        std::string_view reason = error.what();
        reason.remove_prefix(reason.find("] ") + 2);
        if (const std::size_t start = reason.find(" - "); start != reason.npos)
            reason.remove_prefix(start + 3);
        Fail(position > 0 ? position - 1 : 0, reason.substr(0, reason.find("; last read")));
    }

private:
    template <class T> bool Add(T&& value) {
        if (m_Count == m_Values.size())
            m_Values.resize(m_Count * 2);
        std::construct_at(&m_Values[m_Count++], std::forward<T>(value));
        return true;
    }

    bool Begin() {
        if (m_Open.size() == MaxDepth)
            throw JsonError("Bad JSON: it is more than 200 levels deep.", 0, 0);
        m_Open.push_back(m_Count);
        return true;
    }

    std::size_t End() {
        const std::size_t first = m_Open.back();
        m_Open.pop_back();
        return first;
    }

    [[noreturn]] void Fail(std::size_t position, std::string_view reason) const {
        const std::string_view before = m_Text.substr(0, position);
        const int line = static_cast<int>(std::count(before.begin(), before.end(), '\n')) + 1;
        const int column = static_cast<int>(before.size() - (before.rfind('\n') + 1)) + 1;
        throw JsonError("Bad JSON in line " + ToText(line) + ", column " + ToText(column) + ": " + std::string(reason), line, column);
    }

    std::string_view m_Text;
    bool m_KeepsDigits;
    // Values that are read but not yet in their container, and the names of those that are members. m_Values may be longer than
    // m_Count: the rest is null, as containers have taken those values, so Add needn't destroy anything there.
    std::vector<Json> m_Values = std::vector<Json>(16);
    std::size_t m_Count = 0;
    std::vector<std::string> m_Names;
    std::vector<std::size_t> m_Open;  // for each container that is being read: the index of its first value in m_Values
};

// Returns the UTF-16 code unit of an escape like "\ud83d" at that place, or 0 when there is none.
char32_t EscapedUnit(std::string_view text, std::size_t at) {
    unsigned unit = 0;
    const std::string_view digits = text.substr(std::min(at + 2, text.size())).substr(0, 4);
    const bool isOne = text.substr(std::min(at, text.size())).starts_with("\\u") && digits.size() == 4 &&
                       std::from_chars(digits.data(), digits.data() + 4, unit, 16).ptr == digits.data() + 4;
    return isOne ? unit : 0;
}

}  // namespace

std::string Json::WithoutHalves(std::string_view text) {
    std::string mended(text);
    for (std::size_t at = text.find('\\'); at < text.size(); at = text.find('\\', at + 2)) {
        const char32_t unit = EscapedUnit(text, at);
        if (Utf16::IsFirstHalf(unit) && Utf16::IsSecondHalf(EscapedUnit(text, at + 6)))
            at += 6;
        else if (Utf16::IsFirstHalf(unit) || Utf16::IsSecondHalf(unit))
            mended.replace(at + 2, 4, "fffd");
    }
    return mended;
}

Json Json::Parse(std::string_view bytes) { return Parse(bytes, LongIntegers::Reals); }
Json Json::ParseWithDigits(std::string_view bytes) { return Parse(bytes, LongIntegers::Texts); }

Json Json::Parse(std::string_view bytes, LongIntegers as) {
    const auto read = [as](std::string_view text) {
        if (Trim(text).empty())
            return Json();
        Reader reader(text, as == LongIntegers::Texts);
        nlohmann::json::sax_parse(text.data(), text.data() + text.size(), &reader);
        return reader.TakeResult();
    };
    if (bytes.starts_with("\uFEFF"))
        bytes.remove_prefix(3);
    try {
        return read(bytes);
    } catch (const JsonError&) {
        // The parser only accepts UTF-8 without unpaired surrogates. Other texts are rare, so they are only mended once it has failed.
        const std::string mended = WithoutHalves(Utf16::Decode(bytes));
        if (mended == bytes)
            throw;
        return read(mended);
    }
}

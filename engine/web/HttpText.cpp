/*
 * Turns addresses, form fields and status codes into the text HTTP uses, and turns received bytes
 * into UTF-8. The functions keep no state between calls. Addresses and forms share one byte
 * escaper but differ in what they let through. For a reply, the charset found in its content type
 * can go to Decode, which maps it to a converter name and runs iconv, or passes the bytes on when
 * no converter applies.
 */
#include "engine/web/HttpText.h"

#include "engine/base/Text.h"
#include "engine/codec/Hex.h"

#include <algorithm>
#include <cerrno>
#include <iconv.h>

namespace HttpText {
namespace {

struct Phrase {
    int Status;
    const char* Text;
};

constexpr Phrase Phrases[] = {
    {400, "Bad Request"},
    {401, "Unauthorized"},
    {402, "Payment Required"},
    {403, "Forbidden"},
    {404, "Not Found"},
    {405, "Method Not Allowed"},
    {406, "Not Acceptable"},
    {407, "Proxy Authentication Required"},
    {408, "Request Timeout"},
    {409, "Conflict"},
    {410, "Gone"},
    {411, "Length Required"},
    {412, "Precondition Failed"},
    {413, "Content Too Large"},
    {414, "URI Too Long"},
    {415, "Unsupported Media Type"},
    {416, "Range Not Satisfiable"},
    {417, "Expectation Failed"},
    {421, "Misdirected Request"},
    {422, "Unprocessable Content"},
    {423, "Locked"},
    {424, "Failed Dependency"},
    {425, "Too Early"},
    {426, "Upgrade Required"},
    {428, "Precondition Required"},
    {429, "Too Many Requests"},
    {431, "Request Header Fields Too Large"},
    {451, "Unavailable For Legal Reasons"},
    {500, "Internal Server Error"},
    {501, "Not Implemented"},
    {502, "Bad Gateway"},
    {503, "Service Unavailable"},
    {504, "Gateway Timeout"},
    {505, "HTTP Version Not Supported"},
    {506, "Variant Also Negotiates"},
    {507, "Insufficient Storage"},
    {508, "Loop Detected"},
    {511, "Network Authentication Required"},
};

// Names that servers use for charsets, and what iconv has to be asked for: because it has another name for the charset,
// or takes the given one for an older set with fewer characters.
struct Charset {
    // Decode compares this with "UTF-8" to skip iconv, so that spelling must stay exact.
    const char* Converter;
    // In lower case with single blanks between, because ConverterFor lowers the charset and
    // compares it with whole names.
    std::string_view Names;
};

// The first match wins. Where a list spans two literals, the blank at the end of the first keeps
// two names from merging.
constexpr Charset Charsets[] = {
    {"UTF-8", "utf-8 utf8 unicode-1-1-utf-8 unicode11utf8 unicode20utf8 x-unicode20utf8"},
    {"GB18030", "gb2312 gbk x-gbk gb_2312 gb_2312-80 chinese csgb2312 csiso58gb231280 iso-ir-58"},
    {"BIG5-HKSCS", "big5 cn-big5 csbig5 x-x-big5"},
    {"CP932", "shift_jis shift-jis sjis x-sjis ms_kanji csshiftjis"},
    {"EUC-JP", "x-euc-jp"},
    {"CP949", "euc-kr korean ks_c_5601-1987 ks_c_5601-1989 ksc5601 ksc_5601 cseuckr csksc56011987 iso-ir-149 windows-949"},
    {"CP874", "tis-620 iso-8859-11 iso8859-11 iso885911 dos-874"},
    {"CP1250", "x-cp1250"},
    {"CP1251", "x-cp1251"},
    {"CP1252",
     "iso-8859-1 iso8859-1 iso88591 iso_8859-1 latin1 l1 us-ascii ascii ansi_x3.4-1968 cp819 ibm819 csisolatin1 "
     "iso-ir-100 x-cp1252"},
    {"CP1254", "iso-8859-9 iso8859-9 iso88599 iso_8859-9 latin5 l5 csisolatin5 iso-ir-148 x-cp1254"},
    {"KOI8-R", "koi koi8 koi8_r"},
    {"ISO-8859-8", "iso-8859-8-i logical"},
    {"ISO-8859-15", "l9"},
    {"MACINTOSH", "x-mac-roman"},
    {"MAC-CYRILLIC", "x-mac-cyrillic x-mac-ukrainian"},
};

// "Latin1" gives "CP1252". A charset that isn't listed is returned as it came, for iconv to accept
// or refuse.
std::string ConverterFor(const std::string& charset) {
    const std::string name = ToLower(charset);
    for (const Charset& known : Charsets)
        for (const std::string& other : Split(known.Names, ' '))
            if (other == name)
                return known.Converter;
    return charset;
}

// U+FFFD in UTF-8, which stands in for input that can't be converted.
constexpr std::string_view ReplacementCharacter = "\xEF\xBF\xBD";
// The byte order mark in UTF-8. It isn't part of the text.
constexpr std::string_view Utf8Mark = "\xEF\xBB\xBF";

// Covers ASCII only, whatever the locale, so each byte of a multibyte UTF-8 character gets
// escaped.
bool IsLetterOrDigit(char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9'); }

bool IsHexDigit(char c) { return (c >= '0' && c <= '9') || (c >= 'a' && c <= 'f') || (c >= 'A' && c <= 'F'); }

void AppendEncoded(std::string& out, char c) {
    constexpr char Digits[] = "0123456789ABCDEF";
    // A plain char may be negative, and the shift would then index before Digits. Byte 0xE9 gives
    // 14 and 9, so "%E9".
    const auto byte = static_cast<unsigned char>(c);
    out += '%';
    out += Digits[byte >> 4];
    out += Digits[byte & 15];
}

// Without "#", which would end the address: the server wouldn't get the rest of an account name that has one.
bool CanStandInRequestLine(char c) {
    return IsLetterOrDigit(c) || std::string_view("-._~:/?[]@!$&'()*+,;=").find(c) != std::string_view::npos;
}

}  // namespace

std::string EncodeAddress(std::string_view address) {
    const auto scheme = address.find("://");
    const auto path = scheme == address.npos ? 0 : std::min(address.find_first_of("/?#", scheme + 3), address.size());
    std::string encoded(address.substr(0, path));
    for (std::size_t i = path; i < address.size(); ++i) {
        // Escapes that the caller has already made stay, so "%20" doesn't become "%2520". A "%"
        // without two hex digits after it is escaped itself: "100%" becomes "100%25".
        const bool isEscape = address[i] == '%' && i + 2 < address.size() && IsHexDigit(address[i + 1]) && IsHexDigit(address[i + 2]);
        if (isEscape || CanStandInRequestLine(address[i]))
            encoded += address[i];
        else
            AppendEncoded(encoded, address[i]);
    }
    return encoded;
}

// Goes through the text once, so bytes that result from an escape aren't decoded again: "%2541"
// gives "%41". A broken escape stays as it is, and so does "+".
std::string DecodeAddress(std::string_view address) {
    std::string text;
    for (; !address.empty(); address.remove_prefix(1)) {
        const bool isEscape = address.size() > 2 && address[0] == '%' && IsHexDigit(address[1]) && IsHexDigit(address[2]);
        text += isEscape ? Hex::Decode(address.substr(1, 2)) : std::string(1, address[0]);
        // Drops the two digits; the loop's own step drops the "%".
        if (isEscape)
            address.remove_prefix(2);
    }
    return text;
}

// Unlike EncodeAddress, this has no exception for existing escapes: unless `kept` has "%", "%20"
// becomes "%2520".
std::string Escape(std::string_view text, std::string_view kept) {
    std::string escaped;
    for (const char c : text) {
        if (IsLetterOrDigit(c) || kept.find(c) != kept.npos)
            escaped += c;
        else
            AppendEncoded(escaped, c);
    }
    return escaped;
}

std::string EncodeForm(const std::vector<std::pair<std::string, std::string>>& fields) {
    std::string form;
    auto append = [&form](std::string_view text) {
        // The blank is kept here only to become "+" below. A real "+" is already "%2B" by then, so
        // the two can't be confused: "a+b c" gives "a%2Bb+c".
        std::string value = Escape(text, "-._* ");
        std::ranges::replace(value, ' ', '+');
        form += value;
    };
    for (const auto& [name, value] : fields) {
        // Even a field with an empty name leaves a "=", so the form is empty only before the first
        // field.
        if (!form.empty())
            form += '&';
        append(name);
        form += '=';
        append(value);
    }
    return form;
}

std::string StatusText(int status) {
    const auto* phrase =
        std::find_if(std::begin(Phrases), std::end(Phrases), [status](const Phrase& entry) { return entry.Status == status; });
    return phrase == std::end(Phrases) ? std::to_string(status) : std::to_string(status) + " " + phrase->Text;
}

// The first charset parameter wins. `text/html; Charset="utf-8"` gives "utf-8", with the case of
// the value untouched.
std::string CharsetOf(std::string_view contentType) {
    constexpr std::string_view Name = "charset=";
    for (const std::string& part : Split(contentType, ';')) {
        std::string_view parameter = Trim(part);
        if (!EqualsIgnoringCase(parameter.substr(0, Name.size()), Name))
            continue;
        parameter.remove_prefix(Name.size());
        // A lone quote is both front and back; without the check of the size, the length below
        // would wrap around.
        if (parameter.size() >= 2 && parameter.front() == '"' && parameter.back() == '"')
            parameter = parameter.substr(1, parameter.size() - 2);
        // Copied, since the view points into `part`, which ends with the loop.
        return std::string(parameter);
    }
    return {};
}

std::string Decode(std::string_view bytes, const std::string& charset) {
    const std::string name = ConverterFor(charset);
    // A "/" would be an instruction to the converter, not a part of a name.
    const auto converter = name.empty() || name == "UTF-8" || name.find('/') != name.npos
                               ? reinterpret_cast<iconv_t>(-1)
                               : ::iconv_open("UTF-8", name.c_str());
    // Bytes taken as UTF-8 are returned unchecked, apart from the mark at the start. Charsets that
    // iconv doesn't know end up here too.
    if (converter == reinterpret_cast<iconv_t>(-1))
        return std::string(bytes.starts_with(Utf8Mark) ? bytes.substr(Utf8Mark.size()) : bytes);

    std::string text;
    char* in = const_cast<char*>(bytes.data());
    std::size_t inLeft = bytes.size();
    // Each call of iconv moves `in` and lowers inLeft by what it took. A full buffer (E2BIG) only
    // means another round.
    while (inLeft > 0) {
        char buffer[4096];
        char* out = buffer;
        std::size_t outLeft = sizeof buffer;
        const auto result = ::iconv(converter, &in, &inLeft, &out, &outLeft);
        // Saved at once, as the append may allocate and change errno.
        const int error = errno;
        text.append(buffer, out);
        if (result == static_cast<std::size_t>(-1) && error != E2BIG) {  // a broken character
            text += ReplacementCharacter;
            // Skips one byte so that the loop gets past the broken place and tries again from the
            // next. A character cut off at the end is handled the same way, with one replacement
            // for each byte left.
            if (inLeft > 0) {  // some charsets complain only once they have taken everything
                ++in;
                --inLeft;
            }
        }
    }
    char rest[16];  // some charsets hold back a character that the next one might have joined
    char* out = rest;
    std::size_t outLeft = sizeof rest;
    ::iconv(converter, nullptr, nullptr, &out, &outLeft);
    text.append(rest, out);
    ::iconv_close(converter);
    return text;
}

}  // namespace HttpText

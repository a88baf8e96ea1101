#include "engine/base/Json.h"

#include "engine/base/Utf16.h"

#include <nlohmann/json.hpp>

#include <algorithm>
#include <vector>

namespace {

constexpr std::size_t MaxDepth = 200;

// Takes the parser's events and puts the value together from the inside out.
class Reader {
public:
    explicit Reader(std::string_view text) : m_Text(text) {}

    Json Result;

    bool null() { return Take(nullptr); }
    bool boolean(bool value) { return Take(value); }
    bool number_integer(std::int64_t value) { return Take(value); }
    bool number_unsigned(std::uint64_t value) {
        return value <= INT64_MAX ? Take(static_cast<std::int64_t>(value)) : Take(static_cast<double>(value));
    }
    bool number_float(double value, const std::string&) { return Take(value); }
    bool string(std::string& value) { return Take(std::string_view(value)); }
    bool binary(std::vector<std::uint8_t>&) { return false; }

    bool start_array(std::size_t) { return Begin(Json::Array()); }
    bool start_object(std::size_t) { return Begin(Json::Object()); }
    bool key(std::string& name) {
        m_Open.back().Name.swap(name);
        return true;
    }
    bool end_array() { return End(); }
    bool end_object() { return End(); }

    bool parse_error(std::size_t position, const std::string&, const nlohmann::json::exception& error) {
        // Only the reason: the parser's own words also name the position, and quote what may be secret.
        std::string_view reason = error.what();
        if (const std::size_t start = reason.find(" - "); start != reason.npos)
            reason.remove_prefix(start + 3);
        Fail(position > 0 ? position - 1 : 0, reason.substr(0, reason.find("; last read")));
    }

private:
    struct Container {
        Json Value;
        std::string Name;  // of the member that is being read
    };

    bool Take(Json value) {
        if (m_Open.empty())
            Result = std::move(value);
        else if (Container& container = m_Open.back(); container.Value.IsArray())
            container.Value.Add(std::move(value));
        else
            container.Value.Set(container.Name, std::move(value));
        return true;
    }

    bool Begin(Json container) {
        if (m_Open.size() == MaxDepth)
            Fail(m_Text.size(), "more than 200 levels deep");
        m_Open.push_back({std::move(container), {}});
        return true;
    }

    bool End() {
        Json value = std::move(m_Open.back().Value);
        m_Open.pop_back();
        return Take(std::move(value));
    }

    [[noreturn]] void Fail(std::size_t position, std::string_view reason) const {
        const std::string_view before = m_Text.substr(0, position);
        const int line = static_cast<int>(std::count(before.begin(), before.end(), '\n')) + 1;
        const int column = static_cast<int>(before.size() - (before.rfind('\n') + 1)) + 1;
        throw JsonError("Bad JSON in line " + ToText(line) + ", column " + ToText(column) + ": " + std::string(reason), line, column);
    }

    std::string_view m_Text;
    std::vector<Container> m_Open;
};

}  // namespace

Json Json::Parse(std::string_view bytes) {
    const std::string decoded = Utf16::Decode(bytes);
    if (Trim(decoded).empty())
        return {};
    Reader reader(decoded);
    nlohmann::json::sax_parse(decoded.data(), decoded.data() + decoded.size(), &reader);
    return std::move(reader.Result);
}

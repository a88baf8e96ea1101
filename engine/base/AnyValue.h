#pragma once

#include "engine/base/Text.h"

#include <concepts>
#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>

// A view of one value of any kind, for code that treats all kinds alike. It doesn't own the value, so use it only as a
// parameter. Classes whose objects are values, such as Json and DateTime, convert to it by a function AsAny().
class AnyValue {
public:
    enum class Kind : std::uint8_t {
        None,     // missing
        Bool,
        Integer,
        Unsigned, // an integer that is too large for std::int64_t
        Float,
        Real,
        Text,
        Date,
        Other,    // has only a text form
    };

    AnyValue() = default;
    static AnyValue OfDate(std::int64_t ticks) {
        AnyValue value(ticks);
        value.m_Kind = Kind::Date;
        return value;
    }
    static AnyValue OfOther(const void* other, std::string (*textForm)(const void* other)) {
        AnyValue value;
        value.m_Kind = Kind::Other;
        value.m_Other = other;
        value.m_OtherText = textForm;
        return value;
    }

    template <class T> AnyValue(const T& value) {
        if constexpr (requires { value.AsAny(); }) {
            *this = value.AsAny();
        } else if constexpr (std::is_same_v<T, std::nullptr_t>) {
        } else if constexpr (std::is_same_v<T, bool>) {
            m_Kind = Kind::Bool;
            m_Integer = value;
        } else if constexpr (std::is_integral_v<T>) {
            m_Integer = static_cast<std::int64_t>(value);
            m_Kind = std::is_unsigned_v<T> && m_Integer < 0 ? Kind::Unsigned : Kind::Integer;
        } else if constexpr (std::is_same_v<T, float>) {
            m_Kind = Kind::Float;
            m_Real = value;
        } else if constexpr (std::is_floating_point_v<T>) {
            m_Kind = Kind::Real;
            m_Real = static_cast<double>(value);
        } else if constexpr (std::is_convertible_v<const T&, const char*>) {
            if (const char* text = value)
                SetText(text);
        } else if constexpr (std::is_convertible_v<const T&, std::string_view>) {
            SetText(value);
        } else {
            *this = OfOther(&value, [](const void* other) { return ToText(*static_cast<const T*>(other)); });
        }
    }

    Kind GetKind() const { return m_Kind; }

    bool Bool() const { return m_Integer != 0; }
    std::int64_t Integer() const { return m_Integer; }  // of a date: its ticks
    std::uint64_t Unsigned() const { return static_cast<std::uint64_t>(m_Integer); }
    double Real() const { return m_Real; }
    std::string_view Text() const { return {m_Text, m_TextLength}; }

    std::string TextForm() const;  // as ToText gives it

private:
    void SetText(std::string_view text) {
        m_Kind = Kind::Text;
        m_Text = text.data();
        m_TextLength = text.size();
    }

    Kind m_Kind = Kind::None;
    union {
        std::int64_t m_Integer = 0;
        double m_Real;
        const char* m_Text;
        const void* m_Other;
    };
    union {
        std::size_t m_TextLength = 0;
        std::string (*m_OtherText)(const void*);
    };
};

std::string ToText(const std::same_as<AnyValue> auto& value) { return value.TextForm(); }

// Any value as an integer: a real goes to the nearest one, a half to the even neighbour; true is 1, false and a missing
// value are 0; a text holds a decimal integer. Throws FormatError, TypeError or OverflowError when it can't be one.
std::int32_t ToInt32(const AnyValue& value);
std::int64_t ToInt64(const AnyValue& value);
// The same without rounding; a text may have a fraction and an exponent.
double ToDouble(const AnyValue& value);

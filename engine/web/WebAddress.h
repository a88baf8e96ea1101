#pragma once

#include <string>
#include <string_view>

// A whole address, from its scheme on.
class WebAddress {
public:
    // Throws FormatError when the text has no scheme, lacks a host that its scheme needs, or can't be understood.
    explicit WebAddress(std::string_view text);

    const std::string& Text() const { return m_Text; }          // exactly as it was given
    const std::string& Absolute() const { return m_Absolute; }  // as it is requested: normalized, and encoded where needed
    std::string Query() const;                                  // as it was given, from the "?" on; empty: it has none

private:
    std::string m_Text, m_Absolute;
};

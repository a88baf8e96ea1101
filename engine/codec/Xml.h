#pragma once

#include <cstddef>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// An element of an XML document, with all that is inside it. Names are case-sensitive, and only find elements and attributes
// without a namespace.
class XmlElement {
public:
    // Returns the outermost element of a whole document. Throws FormatError for a document that isn't well-formed, that is
    // larger than 4 MB, or that uses entities or attributes that it declares itself. Never reads other files or the network.
    // The text is UTF-8, whatever its declaration says of an encoding.
    static XmlElement Parse(std::string_view document);

    bool Is(std::string_view name) const { return m_Name == name; }
    std::optional<std::string> Attribute(std::string_view name) const;
    const XmlElement* Child(std::string_view name) const;  // the first one; null when there is none
    const std::vector<XmlElement>& Children() const { return m_Children; }
    // Returns all text inside the element and its children, joined. White space alone between two tags doesn't count.
    std::string Text() const { return m_Whole->substr(m_TextStart, m_TextEnd - m_TextStart); }

    // For what has to be there: throw FormatError with the name when it is missing.
    std::string NeededAttribute(std::string_view name) const;
    const XmlElement& NeededChild(std::string_view name) const;

private:
    struct Reader;
    struct Pair {
        std::string Name, Value;
    };

    std::string m_Name;  // empty if it is in a namespace
    std::vector<Pair> m_Attributes;
    std::vector<XmlElement> m_Children;
    // The text of the whole document, of which every element has a part.
    std::shared_ptr<const std::string> m_Whole;
    std::size_t m_TextStart = 0, m_TextEnd = 0;
};

#include "engine/codec/Xml.h"

#include "engine/base/Errors.h"
#include "engine/base/Text.h"

#include <algorithm>
#include <libxml/parserInternals.h>

namespace {

// Limits the memory: even the shortest element, "<a/>", takes much more than its four bytes.
constexpr std::size_t LargestDocument = 4 << 20;

struct Close {
    void operator()(xmlParserCtxt* parser) const {
        xmlFreeDoc(parser->myDoc);  // there is one as soon as a document declares an entity
        xmlFreeParserCtxt(parser);
    }
};

std::string_view View(const xmlChar* text) { return text ? reinterpret_cast<const char*>(text) : ""; }

}  // namespace

// Makes the elements. libxml2's SAX parser calls it for each tag, text and so on, from the first to the last byte.
struct XmlElement::Reader {
    std::shared_ptr<std::string> Whole = std::make_shared<std::string>();
    std::string Run;                 // text since the latest tag, comment or processing instruction
    bool IsRunKept = false;          // Run has a CDATA section, so it counts even if it is white space alone
    XmlElement Root;
    std::vector<XmlElement*> Open;   // each is the last child of the one before it, so none of them moves
    bool HasDeclarations = false;

    static Reader& In(void* self) { return *static_cast<Reader*>(self); }

    void EndRun() {
        if (IsRunKept || Run.find_first_not_of(" \t\r\n") != Run.npos)
            *Whole += Run;
        Run.clear();
        IsRunKept = false;
    }

    void Start(std::string_view name, bool hasNamespace, int attributeCount, const xmlChar** attributes) {
        EndRun();
        XmlElement& element = Open.empty() ? Root : Open.back()->m_Children.emplace_back();
        Open.push_back(&element);
        if (!hasNamespace)
            element.m_Name = name;
        element.m_Whole = Whole;
        element.m_TextStart = Whole->size();
        // Each attribute has five pointers: to its name, prefix and namespace, and to the begin and the end of its value.
        for (const xmlChar** attribute = attributes; attribute != attributes + 5 * attributeCount; attribute += 5)
            if (!attribute[2])
                element.m_Attributes.push_back({std::string(View(attribute[0])), std::string(attribute[3], attribute[4])});
    }

    void End() {
        EndRun();
        Open.back()->m_TextEnd = Whole->size();
        Open.pop_back();
    }

    xmlSAXHandler Handler() const {
        xmlSAXHandler handler{};
        handler.initialized = XML_SAX2_MAGIC;
        // Leaves out the last `declared` attributes: they aren't in the element, but declared by the document for all elements
        // of its name. A hostile document could declare a large one, and fill the memory with thousands of short elements.
        handler.startElementNs = [](void* self, const xmlChar* name, const xmlChar*, const xmlChar* uri, int, const xmlChar**, int count,
                                    int declared, const xmlChar** attributes) {
            In(self).HasDeclarations |= declared > 0;
            In(self).Start(View(name), uri != nullptr, count - declared, attributes);
        };
        handler.endElementNs = [](void* self, const xmlChar*, const xmlChar*, const xmlChar*) { In(self).End(); };
        handler.characters = [](void* self, const xmlChar* text, int length) { In(self).Run.append(text, text + length); };
        handler.cdataBlock = [](void* self, const xmlChar* text, int length) {
            In(self).Run.append(text, text + length);
            In(self).IsRunKept = true;
        };
        handler.comment = [](void* self, const xmlChar*) { In(self).EndRun(); };
        handler.processingInstruction = [](void* self, const xmlChar*, const xmlChar*) { In(self).EndRun(); };
        // Called for all entities but the five that every document has. Refuses them, so that nothing is ever expanded or loaded.
        handler.getEntity = [](void* self, const xmlChar*) -> xmlEntityPtr {
            In(self).HasDeclarations = true;
            return nullptr;
        };
        return handler;
    }
};

XmlElement XmlElement::Parse(std::string_view document) {
    if (document.size() > LargestDocument)
        throw FormatError("The XML document is too large");
    const std::unique_ptr<xmlParserCtxt, Close> parser(xmlCreateMemoryParserCtxt(document.data(), static_cast<int>(document.size())));
    if (!parser)  // null for an empty text
        throw FormatError("The XML document is empty");
    Reader reader;
    *parser->sax = reader.Handler();
    parser->userData = &reader;
    // With NOENT, "&amp;" and the other four entities that every document has are replaced in attributes, too. All others are
    // refused by getEntity.
    xmlCtxtUseOptions(parser.get(), XML_PARSE_NOENT | XML_PARSE_NONET | XML_PARSE_IGNORE_ENC);
    xmlParseDocument(parser.get());
    if (reader.HasDeclarations)
        throw FormatError("The XML document has entities or attributes of its own");
    // The error says where the fault is, but doesn't quote the document, which may hold a secret.
    if (!parser->wellFormed || !parser->nsWellFormed)
        throw FormatError(
            "This isn't well-formed XML in line " + ToText(parser->lastError.line) + ", column " + ToText(parser->lastError.int2));
    return std::move(reader.Root);
}

std::optional<std::string> XmlElement::Attribute(std::string_view name) const {
    const auto found = std::ranges::find(m_Attributes, name, &Pair::Name);
    return found == m_Attributes.end() ? std::nullopt : std::optional(found->Value);
}

const XmlElement* XmlElement::Child(std::string_view name) const {
    const auto found = std::ranges::find(m_Children, name, &XmlElement::m_Name);
    return found == m_Children.end() ? nullptr : &*found;
}

std::string XmlElement::NeededAttribute(std::string_view name) const {
    if (auto value = Attribute(name))
        return *std::move(value);
    throw FormatError("The XML element " + m_Name + " has no attribute " + std::string(name));
}

const XmlElement& XmlElement::NeededChild(std::string_view name) const {
    if (const XmlElement* child = Child(name))
        return *child;
    throw FormatError("The XML element " + m_Name + " has no " + std::string(name) + " in it");
}

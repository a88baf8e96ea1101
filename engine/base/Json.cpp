#include "engine/base/Json.h"

#include "engine/base/Errors.h"

#include <algorithm>
#include <atomic>
#include <charconv>
#include <cmath>
#include <cstring>
#include <functional>
#include <new>
#include <vector>

namespace {

constexpr int MaxDepth = 200;

constexpr std::string_view KindNames[] = {"null", "a boolean", "an integer", "a real", "a text", "an array", "an object"};

constinit const Json Null{};

}  // namespace

// What texts, arrays and objects have in common: how many values share them. They may be used on any thread, as long as
// no value itself is changed on one while another reads it.
struct Json::Node {
    std::atomic<std::uint32_t> Uses{1};
    std::int32_t Depth = 0;

    bool IsShared() const { return Uses.load(std::memory_order_acquire) != 1; }
};

struct Json::TextNode : Node {
    std::size_t Length;

    char* Characters() { return reinterpret_cast<char*>(this + 1); }

    static TextNode* New(std::string_view text) {
        TextNode* node = new (::operator new(sizeof(TextNode) + text.size())) TextNode;
        node->Length = text.size();
        std::memcpy(node->Characters(), text.data(), text.size());
        return node;
    }
};

struct Json::ArrayNode : Node {
    std::vector<Json> Elements;
};

struct Json::ObjectNode : Node {
    std::vector<JsonMember> Members;

    std::size_t Find(std::string_view name) const {
        if (m_Slots.empty()) {
            for (std::size_t i = 0; i < Members.size(); ++i)
                if (Members[i].Name == name)
                    return i;
            return Members.size();
        }
        std::size_t slot = SlotOf(name);
        while (m_Slots[slot] != Free && Members[m_Slots[slot]].Name != name)
            slot = (slot + 1) & (m_Slots.size() - 1);
        return m_Slots[slot] == Free ? Members.size() : m_Slots[slot];
    }

    // The member's value; a new one, null at first, when there is none.
    Json& Require(std::string_view name) {
        const std::size_t found = Find(name);
        if (found < Members.size())
            return Members[found].Value;
        Members.push_back({std::string(name), Json()});
        if (m_Slots.size() < Members.size() * 2 && Members.size() > FewMembers)
            BuildIndex();
        else if (!m_Slots.empty())
            Enter(found);
        return Members.back().Value;
    }

    void Remove(std::size_t index) {
        Members.erase(Members.begin() + static_cast<std::ptrdiff_t>(index));
        if (!m_Slots.empty())
            BuildIndex();
    }

private:
    // So few names are compared faster than looked up.
    static constexpr std::size_t FewMembers = 8;
    static constexpr std::uint32_t Free = 0xffffffff;

    std::size_t SlotOf(std::string_view name) const { return std::hash<std::string_view>()(name) & (m_Slots.size() - 1); }

    void Enter(std::size_t index) {
        std::size_t slot = SlotOf(Members[index].Name);
        while (m_Slots[slot] != Free)
            slot = (slot + 1) & (m_Slots.size() - 1);
        m_Slots[slot] = static_cast<std::uint32_t>(index);
    }

    void BuildIndex() {
        std::size_t size = 4 * FewMembers;
        while (size < Members.size() * 4)
            size *= 2;
        m_Slots.assign(size, Free);
        for (std::size_t i = 0; i < Members.size(); ++i)
            Enter(i);
    }

    std::vector<std::uint32_t> m_Slots;  // by hash of the name: the member's index; empty with few members
};

Json::Json(float value) : Json(static_cast<double>(value)) {
    char text[32];
    if (std::isfinite(value))
        std::from_chars(text, std::to_chars(text, text + sizeof text, value).ptr, m_Real);
}

Json::Json(std::string_view text) : Json(Kind::Text, TextNode::New(text)) {}
Json Json::Array() { return Json(Kind::Array, new ArrayNode); }
Json Json::Object() { return Json(Kind::Object, new ObjectNode); }

Json::Json(const Json& other) noexcept : m_Kind(other.m_Kind), m_Integer(other.m_Integer) {
    if (m_Kind >= Kind::Text)
        m_Node->Uses.fetch_add(1, std::memory_order_relaxed);
}

Json& Json::operator=(Json other) noexcept {
    std::swap(m_Kind, other.m_Kind);
    std::swap(m_Integer, other.m_Integer);
    return *this;
}

void Json::Release() noexcept {
    // Most values have one owner; asking costs less than counting down.
    if (m_Node->IsShared() && m_Node->Uses.fetch_sub(1, std::memory_order_acq_rel) != 1)
        return;
    if (m_Kind == Kind::Text)
        ::operator delete(static_cast<TextNode*>(m_Node));
    else if (m_Kind == Kind::Array)
        delete static_cast<ArrayNode*>(m_Node);
    else
        delete static_cast<ObjectNode*>(m_Node);
}

void Json::Expect(Kind kind) const {
    if (m_Kind != kind)
        throw TypeError("The JSON value is " + std::string(KindNames[int(m_Kind)]) + ", not " +
                        std::string(KindNames[int(kind)]) + ".");
}

bool Json::Bool() const {
    Expect(Kind::Bool);
    return m_Integer != 0;
}

std::int64_t Json::Integer() const {
    Expect(Kind::Integer);
    return m_Integer;
}

double Json::Real() const {
    if (m_Kind == Kind::Integer)
        return static_cast<double>(m_Integer);
    Expect(Kind::Real);
    return m_Real;
}

std::string_view Json::Text() const {
    Expect(Kind::Text);
    auto* node = static_cast<TextNode*>(m_Node);
    return {node->Characters(), node->Length};
}

std::span<const Json> Json::Elements() const {
    return IsArray() ? std::span<const Json>(static_cast<ArrayNode*>(m_Node)->Elements) : std::span<const Json>();
}

std::span<const JsonMember> Json::Members() const {
    return IsObject() ? std::span<const JsonMember>(static_cast<ObjectNode*>(m_Node)->Members) : std::span<const JsonMember>();
}

std::size_t Json::Count() const { return IsArray() ? Elements().size() : Members().size(); }

const Json& Json::operator[](std::size_t index) const {
    const std::span<const Json> elements = Elements();
    return index < elements.size() ? elements[index] : Null;
}

const Json& Json::operator[](std::string_view name) const {
    const Json* found = Find(name);
    return found ? *found : Null;
}

const Json* Json::Find(std::string_view name) const {
    if (!IsObject())
        return nullptr;
    const auto& object = *static_cast<ObjectNode*>(m_Node);
    const std::size_t index = object.Find(name);
    return index < object.Members.size() ? &object.Members[index].Value : nullptr;
}

int Json::Depth() const { return m_Kind >= Kind::Array ? m_Node->Depth : 0; }

namespace {

void CheckDepth(int depth) {
    if (depth > MaxDepth)
        throw JsonError("The JSON value would be more than 200 levels deep.", 0, 0);
}

}  // namespace

Json::ArrayNode& Json::OwnArray() {
    if (IsNull())
        *this = Array();
    Expect(Kind::Array);
    if (m_Node->IsShared()) {
        Json own = Array();
        static_cast<ArrayNode*>(own.m_Node)->Elements = static_cast<ArrayNode*>(m_Node)->Elements;
        own.m_Node->Depth = m_Node->Depth;
        *this = std::move(own);
    }
    return *static_cast<ArrayNode*>(m_Node);
}

Json::ObjectNode& Json::OwnObject() {
    if (IsNull())
        *this = Object();
    Expect(Kind::Object);
    if (m_Node->IsShared()) {
        Json own = Object();
        for (const JsonMember& member : Members())
            static_cast<ObjectNode*>(own.m_Node)->Require(member.Name) = member.Value;
        own.m_Node->Depth = m_Node->Depth;
        *this = std::move(own);
    }
    return *static_cast<ObjectNode*>(m_Node);
}

Json& Json::Add(Json value) {
    CheckDepth(value.Depth() + 1);
    ArrayNode& array = OwnArray();
    array.Depth = std::max(array.Depth, value.Depth() + 1);
    array.Elements.push_back(std::move(value));
    return *this;
}

Json& Json::Set(std::string_view name, Json value) {
    CheckDepth(value.Depth() + 1);
    ObjectNode& object = OwnObject();
    object.Depth = std::max(object.Depth, value.Depth() + 1);
    object.Require(name) = std::move(value);
    return *this;
}

bool Json::Remove(std::string_view name) {
    if (!Find(name))
        return false;
    ObjectNode& object = OwnObject();
    object.Remove(object.Find(name));
    return true;
}

bool Json::operator==(const Json& other) const {
    if (m_Kind != other.m_Kind)
        return false;
    switch (m_Kind) {
        case Kind::Null: return true;
        case Kind::Bool:
        case Kind::Integer: return m_Integer == other.m_Integer;
        case Kind::Real: return m_Real == other.m_Real;
        case Kind::Text: return Text() == other.Text();
        case Kind::Array: return std::ranges::equal(Elements(), other.Elements());
        case Kind::Object:
            return Count() == other.Count() && std::ranges::all_of(Members(), [&](const JsonMember& member) {
                       const Json* found = other.Find(member.Name);
                       return found && *found == member.Value;
                   });
    }
    return false;
}

AnyValue Json::AsAny() const {
    switch (m_Kind) {
        case Kind::Null: return {};
        case Kind::Bool: return m_Integer != 0;
        case Kind::Integer: return m_Integer;
        case Kind::Real: return m_Real;
        case Kind::Text: return Text();
        default: return AnyValue::OfOther(this, [](const void* json) { return static_cast<const Json*>(json)->Write(); });
    }
}

std::string Json::TextForm() const { return AsAny().TextForm(); }

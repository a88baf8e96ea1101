/*
 * Holds a JSON value as a small object that is cheap to copy. Null, booleans, numbers and short
 * texts lie in the Json itself; longer texts, arrays and objects lie in a node with a reference
 * count, which copies share. Changes go through OwnArray or OwnObject, which first replace a
 * shared node by a copy of its own, so other holders never see them. Each array and object node
 * also keeps its depth, which is checked before a value is put into another one.
 */
#include "engine/base/Json.h"

#include "engine/base/Errors.h"

#include <algorithm>
#include <atomic>
#include <charconv>
#include <cmath>
#include <cstring>
#include <functional>
#include <iterator>
#include <memory>
#include <new>
#include <vector>

namespace {

// Also bounds the recursion of functions that go down level by level, such as operator==.
constexpr int MaxDepth = 200;

// Expect uses the kind as the index, so the order must be that of Kind.
constexpr std::string_view KindNames[] = {"null", "a boolean", "an integer", "a real", "a text", "an array", "an object"};

// What operator[] refers to when there is no such element or member. It is set up at compile time,
// so it can be used during the start of the program too.
constinit const Json Null{};

void CheckDepth(int depth) {
    if (depth > MaxDepth)
        throw JsonError("The JSON value would be more than 200 levels deep.", 0, 0);
}

}  // namespace

// The base of texts, arrays and objects, with their reference count. Copies that share a node can be used on several
// threads, as long as no thread changes a Json while another one reads that same Json.
struct Json::Node {
    // Starts at 1 for the Json that Own makes from the new node.
    std::atomic<std::uint32_t> Uses{1};
    std::int32_t Depth = 1;  // of arrays and objects: levels from here down; may be too high after members were removed or replaced

    // The acquire pairs with the decrement in Release: whoever finds itself the only owner also
    // sees that the others are done with the node, and may change it.
    bool IsShared() const { return Uses.load(std::memory_order_acquire) != 1; }
};

struct Json::TextNode : Node {
    std::size_t Length;

    char* Characters() { return reinterpret_cast<char*>(this + 1); }

    // The characters lie right behind the node in one allocation, without a zero at the end.
    // Release therefore gives the memory back as a whole.
    static TextNode* New(std::string_view text) {
        TextNode* node = new (::operator new(sizeof(TextNode) + text.size())) TextNode;
        node->Length = text.size();
        std::memcpy(node->Characters(), text.data(), text.size());
        return node;
    }
};

// The elements follow the node in the same piece of memory, since tables have many small arrays.
struct Json::ArrayNode : Node {
    std::size_t Count = 0, Capacity = 0;

    Json* Elements() { return reinterpret_cast<Json*>(this + 1); }

    static ArrayNode* New(std::size_t capacity) {
        ArrayNode* node = new (::operator new(sizeof(ArrayNode) + capacity * sizeof(Json))) ArrayNode;
        node->Capacity = capacity;
        return node;
    }
    // The caller makes sure that there is room, as nothing is checked here. Count changes only
    // after all new elements are built.
    template <class Iterator> void Append(Iterator begin, Iterator end) {
        Count = std::size_t(std::uninitialized_copy(begin, end, Elements() + Count) - Elements());
    }
    void Delete() {
        std::destroy_n(Elements(), Count);
        this->~ArrayNode();
        ::operator delete(this);
    }
};

struct Json::ObjectNode : Node {
    std::vector<JsonMember> Members;

    // Returns the number of members if the name is missing. The search by hash starts at the
    // name's slot and goes on to the next until it meets the name or a free slot; it ends because
    // at least half of the slots are free.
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

    // Returns the member's value. A missing member is added, and is null at first.
    Json& Require(std::string_view name) {
        // For a missing name this is the index that the new member gets, which is why Enter can
        // use it below. The returned reference holds until members are added or removed.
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
        // Erasing moves all later members down by one, so the indices in the slots would be wrong.
        if (!m_Slots.empty())
            BuildIndex();
    }

private:
    // Up to this number, comparing all names is faster than a look-up by hash.
    static constexpr std::size_t FewMembers = 8;
    // Marks an empty slot, so it can't be used as an index.
    static constexpr std::uint32_t Free = 0xffffffff;

    std::size_t SlotOf(std::string_view name) const { return std::hash<std::string_view>()(name) & (m_Slots.size() - 1); }

    void Enter(std::size_t index) {
        std::size_t slot = SlotOf(Members[index].Name);
        while (m_Slots[slot] != Free)
            slot = (slot + 1) & (m_Slots.size() - 1);
        m_Slots[slot] = static_cast<std::uint32_t>(index);
    }

    // The size stays a power of two, since SlotOf and the search wrap around with a mask. The 9th
    // member brings 32 slots; the 17th needs more than 32, and as 64 is less than 17 * 4 = 68, it
    // brings 128.
    void BuildIndex() {
        std::size_t size = 4 * FewMembers;
        while (size < Members.size() * 4)
            size *= 2;
        m_Slots.assign(size, Free);
        for (std::size_t i = 0; i < Members.size(); ++i)
            Enter(i);
    }

    std::vector<std::uint32_t> m_Slots;  // by hash of the name: the member's index or Free; empty until there are more than FewMembers
};

// Takes over the use that the new node starts with, without counting another. The length InNode is
// what marks the content as a pointer to a node.
Json Json::Own(Kind kind, Node* node) {
    Json value(kind, node);
    value.m.Length = InNode;
    return value;
}

// Goes through the shortest text of the float, so that 0.1f becomes the double 0.1 and not
// 0.10000000149011612. Infinity and NaN are converted directly.
Json::Json(float value) : Json(static_cast<double>(value)) {
    char text[32];
    if (double exact = value; std::isfinite(value)) {
        std::from_chars(text, std::to_chars(text, text + sizeof text, value).ptr, exact);
        *this = exact;
    }
}

Json::Json(std::string_view text) {
    if (text.size() > sizeof m.Bytes) {
        *this = Own(Kind::Text, TextNode::New(text));
        return;
    }
    m.Type = Kind::Text;
    m.Length = static_cast<std::uint8_t>(text.size());
    std::copy(text.begin(), text.end(), m.Bytes);
}

Json Json::Array() { return Own(Kind::Array, ArrayNode::New(0)); }

// Takes the elements away from the caller, who is left with nulls. The depth is checked and the
// memory allocated before that, so if either fails, the caller's elements are unchanged.
Json Json::Array(std::span<Json> elements) {
    int depth = 1;
    for (const Json& element : elements)
        depth = std::max(depth, element.Depth() + 1);
    CheckDepth(depth);
    ArrayNode* node = ArrayNode::New(elements.size());
    node->Depth = depth;
    node->Count = elements.size();
    // Moves all of them with memcpy: a Json has no pointer to itself, and a null one is all zeros.
    if (!elements.empty()) {
        std::memcpy(static_cast<void*>(node->Elements()), elements.data(), elements.size_bytes());
        // Without this, both the old and the new place would own the same nodes, though their
        // counts weren't raised.
        std::memset(static_cast<void*>(elements.data()), 0, elements.size_bytes());
    }
    return Own(Kind::Array, node);
}

Json Json::Object() { return Own(Kind::Object, new ObjectNode); }

// Relaxed order is enough, as the other Json holds a use and keeps the node alive meanwhile.
Json::Json(const Json& other) noexcept : m(other.m) {
    if (m.Length == InNode)
        Get<Node*>()->Uses.fetch_add(1, std::memory_order_relaxed);
}

void Json::Release() noexcept {
    // Most nodes have one owner: then it is enough to read the count, which costs less than an atomic decrement.
    Node* node = Get<Node*>();
    // If another owner lets go between the two steps, the decrement returns 1 and this one frees
    // the node after all. Nodes have no virtual destructor, so the kind decides how to free them.
    if (node->IsShared() && node->Uses.fetch_sub(1, std::memory_order_acq_rel) != 1)
        return;
    if (m.Type == Kind::Text)
        ::operator delete(static_cast<TextNode*>(node));
    else if (m.Type == Kind::Array)
        static_cast<ArrayNode*>(node)->Delete();
    else
        delete static_cast<ObjectNode*>(node);
}

void Json::Expect(Kind kind) const {
    if (m.Type != kind)
        throw TypeError("The JSON value is " + std::string(KindNames[int(m.Type)]) + ", not " + std::string(KindNames[int(kind)]) + ".");
}

bool Json::Bool() const {
    Expect(Kind::Bool);
    return Get<std::int64_t>() != 0;
}

std::int64_t Json::Integer() const {
    Expect(Kind::Integer);
    return Get<std::int64_t>();
}

// Accepts integers too, although Integer doesn't accept reals. Integers beyond 2^53 may lose their
// last digits.
double Json::Real() const {
    if (m.Type == Kind::Integer)
        return static_cast<double>(Get<std::int64_t>());
    Expect(Kind::Real);
    return Get<double>();
}

std::string_view Json::Text() const {
    Expect(Kind::Text);
    // A short text is read out of this very Json, so the view ends with it, even if a copy lives
    // on.
    if (m.Length != InNode)
        return {m.Bytes, m.Length};
    auto* node = static_cast<TextNode*>(Get<Node*>());
    return {node->Characters(), node->Length};
}

std::span<const Json> Json::Elements() const {
    if (!IsArray())
        return {};
    auto* node = static_cast<ArrayNode*>(Get<Node*>());
    return {node->Elements(), node->Count};
}

std::span<const JsonMember> Json::Members() const {
    if (!IsObject())
        return {};
    return static_cast<ObjectNode*>(Get<Node*>())->Members;
}

std::size_t Json::Count() const { return IsArray() ? Elements().size() : Members().size(); }

// Gives null for an index that is too large and for values that aren't arrays, so look-ups can be
// chained without a check at each step.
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
    const auto& object = *static_cast<ObjectNode*>(Get<Node*>());
    const std::size_t index = object.Find(name);
    return index < object.Members.size() ? &object.Members[index].Value : nullptr;
}

// Relies on Array and Object being the last kinds. Other values have no levels.
int Json::Depth() const { return m.Type >= Kind::Array ? Get<Node*>()->Depth : 0; }

// Returns a node that only this Json uses and that has room for one more element. The capacity
// goes from 0 to 4, 8, 16 and so on.
Json::ArrayNode& Json::OwnArray() {
    if (IsNull())
        *this = Array();
    Expect(Kind::Array);
    auto* node = static_cast<ArrayNode*>(Get<Node*>());
    const bool isShared = node->IsShared();
    if (!isShared && node->Count < node->Capacity)
        return *node;

    // A shared node keeps its elements for the other owners, so they are copied; otherwise they
    // can be moved. The assignment lets go of the old node and has to come last.
    ArrayNode* larger = ArrayNode::New(std::max<std::size_t>(4, node->Count * 2));
    larger->Depth = node->Depth;
    Json* const begin = node->Elements();
    if (isShared)
        larger->Append(begin, begin + node->Count);
    else
        larger->Append(std::move_iterator(begin), std::move_iterator(begin + node->Count));
    *this = Own(Kind::Array, larger);
    return *larger;
}

Json::ObjectNode& Json::OwnObject() {
    if (IsNull())
        *this = Object();
    Expect(Kind::Object);
    // Members are added one by one through Require, which also builds the copy's index. Nested
    // nodes aren't copied but shared.
    if (auto* node = static_cast<ObjectNode*>(Get<Node*>()); node->IsShared()) {
        auto* own = new ObjectNode;
        own->Depth = node->Depth;
        for (const JsonMember& member : node->Members)
            own->Require(member.Name) = member.Value;
        *this = Own(Kind::Object, own);
    }
    return *static_cast<ObjectNode*>(Get<Node*>());
}

// Since the value is a parameter of its own, an array can be added to itself: the parameter holds
// a second use, so OwnArray makes a copy and no cycle arises.
Json& Json::Add(Json value) {
    CheckDepth(value.Depth() + 1);
    ArrayNode& array = OwnArray();
    // Must come before the move below, which takes the value's content.
    array.Depth = std::max(array.Depth, value.Depth() + 1);
    array.Append(std::move_iterator(&value), std::move_iterator(&value + 1));
    return *this;
}

Json& Json::Set(std::string_view name, Json value) {
    CheckDepth(value.Depth() + 1);
    ObjectNode& object = OwnObject();
    object.Depth = std::max(object.Depth, value.Depth() + 1);
    // An existing member keeps its place in the order and only gets a new value.
    object.Require(name) = std::move(value);
    return *this;
}

bool Json::Remove(std::string_view name) {
    // Looks first, so that a missing name doesn't make a copy of a shared node.
    if (!Find(name))
        return false;
    ObjectNode& object = OwnObject();
    object.Remove(object.Find(name));
    return true;
}

// Kinds must match, so the integer 1 isn't equal to the real 1.0. The order of members doesn't
// count: names are unique within an object, so equal counts and a match for each member on one
// side are enough.
bool Json::operator==(const Json& other) const {
    if (m.Type != other.m.Type)
        return false;
    switch (m.Type) {
    case Kind::Null: return true;
    case Kind::Bool:
    case Kind::Integer: return Get<std::int64_t>() == other.Get<std::int64_t>();
    case Kind::Real: return Get<double>() == other.Get<double>();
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
    switch (m.Type) {
    case Kind::Null: return {};
    case Kind::Bool: return Bool();
    case Kind::Integer: return Integer();
    case Kind::Real: return Real();
    case Kind::Text: return Text();
    // Arrays and objects are passed as an address with a function that writes their JSON text.
    default: return AnyValue::OfOther(this, [](const void* json) { return static_cast<const Json*>(json)->Write(); });
    }
}

std::string Json::TextForm() const { return AsAny().TextForm(); }

// JSON has no numbers for infinity and NaN, so texts that spell them as ToText does are turned
// back into them. It compares texts because NaN equals no number, not even itself.
double Json::NumberForm() const {
    if (IsText())
        for (const double noNumber : {HUGE_VAL, -HUGE_VAL, std::nan("")})
            if (Text() == ToText(noNumber))
                return noNumber;
    return ToDouble(AsAny());
}

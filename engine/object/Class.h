#pragma once

#include "engine/object/FieldType.h"
#include "engine/script/Bind.h"

#include <bit>
#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>
#include <utility>
#include <vector>

class Component;
class Behaviour;

// One stored field of a class.
struct StoredField {
    std::string Name;
    const FieldType* Type;
    std::int32_t Offset;  // in bytes, from the start of a record or from the Object base of an object
    bool IsNeeded = false;  // content has to give it
    std::vector<std::string_view> (*Choices)() = nullptr;  // lists the names that a text field can hold; null: any text

    // Where its value is, in an object or a record.
    void* In(Object& object) const { return reinterpret_cast<char*>(&object) + Offset; }
    void* In(void* record) const { return static_cast<char*>(record) + Offset; }
    const void* In(const void* record) const { return static_cast<const char*>(record) + Offset; }
};

namespace detail {
struct Registration;
}

// Everything scene files, packs, messages by name and scripts know of a class.
class ClassInfo {
public:
    explicit ClassInfo(const char* mentionedAs);
    ClassInfo(const ClassInfo&) = delete;
    ClassInfo& operator=(const ClassInfo&) = delete;

    std::string Name;                   // as scenes and scripts name it; dots are a path of script tables
    std::string Label;                  // as error texts name it; the name unless given
    const ClassInfo* Base = nullptr;
    const std::type_info* Type = nullptr;

    std::vector<StoredField> Fields;    // those of the bases first, then its own
    std::vector<std::pair<std::string, std::int64_t>> Values;  // of an enumeration
    std::vector<ScriptMember> Members;  // own functions, variables and constructors
    std::string FileEndings;            // of assets: ".png .jpg", the content files that become one
    std::string FileField;              // the field that gets such a file

    // Classes derived from Object: creates an instance, and casts an Object* to the class.
    Object* (*ConstructObject)() = nullptr;
    void* (*FromObject)(Object* object) = nullptr;
    // Records and other classes that don't derive from Object. A record's base class lies at offset 0 in it.
    void* (*Construct)() = nullptr;
    void (*Delete)(void* instance) = nullptr;
    // Hooks of both kinds of classes: run after an instance's fields were read, and before they are written. A copy runs both.
    void (*AfterRead)(void* instance) = nullptr;
    void (*BeforeWrite)(void* instance) = nullptr;

    // Which per-frame hooks the class overrides, and their order among all components: lower numbers first, 0 by default.
    bool HasFrame = false, HasLateFrame = false, HasPhysicsStep = false;
    int FrameOrder = 0, LateOrder = 0;

    // If not null, an object has at most one component of that class and its derived classes: see Builder::OnlyOne.
    const ClassInfo* OnlyOne = nullptr;

    // Whether this is the other class or derived from it.
    bool IsA(const ClassInfo& other) const { return m_Place - other.m_Place < other.m_Family || (!m_Family && IsBelow(other)); }

    const StoredField* FindField(std::string_view name) const;  // null when there is no such field

    // How to copy, read and write an instance. DescribeAll works this out once, from the fields and bases.
    struct CopyStep {
        std::int32_t Offset;
        std::uint32_t Size;
        const FieldType* Type;  // null: copied with memcpy, one field or several adjacent ones
    };
    std::vector<CopyStep> CopySteps;
    std::vector<const StoredField*> RecordsWithHooks;  // fields that hold records with an AfterRead or BeforeWrite
    std::vector<void (*)(void* instance)> AllAfterRead, AllBeforeWrite;  // those of the bases first

    static const ClassInfo* Find(std::string_view name);
    static const ClassInfo* Find(const std::type_info& type);
    static const std::vector<const ClassInfo*>& All();  // bases first, then by name

    // Runs the descriptions of all registered classes. Called once, at engine start; a second call does nothing. Throws when
    // a class that is used has no description, or when a description doesn't name the class's registered base.
    static void DescribeAll();

private:
    friend struct detail::Registration;

    bool IsBelow(const ClassInfo& other) const;  // walks up the bases: for IsA, until all classes are numbered
    void Inherit(const ClassInfo& base);
    static bool HoldsReadHooks(const FieldType& type);
    bool LooksForReadHooks() const;
    void GatherSteps();
    template <class T> friend class Builder;

    void RequireBases(const std::type_info& type) const;

    const char* const m_MentionedAs;
    const ClassInfo* const m_NextMentioned;
    detail::Registration* m_Registration = nullptr;
    // The class's number in a depth-first walk over the class tree, and how many classes its subtree has, itself
    // included: so IsA needs only a comparison.
    std::uint32_t m_Place = 0, m_Family = 0;
    bool m_HasReadHooks = false;
};

template <class T> class Builder;

namespace detail {

// The base of every Class<T>, without its type. All of them form a linked list, which DescribeAll walks.
struct Registration {
    Registration(ClassInfo& info, const char* name, void (*describe)(const Registration&));
    ClassInfo& Info;
    const char* Name;
    void (*Describe)(const Registration&);
    Registration* Next;

    static Registration* First;
    static void Run(ClassInfo& info);  // describes the class; does nothing when called again
    static void NumberFamilies(const std::vector<ClassInfo*>& basesFirst);
};

// A text that contains the class's name. Unlike typeid, this works for incomplete types.
template <class T> constexpr const char* Mention() { return __PRETTY_FUNCTION__; }

// What an enumeration's value is called in C++; empty when it has no name there.
template <auto Value> constexpr std::string_view NameOfValue() {
    constexpr std::string_view function = __PRETTY_FUNCTION__, start = "[Value = ";  // "... [Value = AnimType::WALK]"
    constexpr std::string_view value = function.substr(function.find(start) + start.size());
    return value.starts_with('(') ? "" : value.substr(value.rfind(':') + 1, value.size() - value.rfind(':') - 2);
}

// Exists for every class that the code refers to, with or without a description.
template <class T> inline ClassInfo InfoOf{Mention<T>()};

}  // namespace detail

// Describes a class for its ClassInfo. Usually a static member, defined at the end of the class's own .cpp:
//
//     const Class<HollowOutMask> HollowOutMask::s_Class("VantorEngine.UI.HollowOutMask", [](Builder<HollowOutMask>& c) {
//         c.Base<MaskableGraphic>();
//         c.Saved("m_Target", &HollowOutMask::m_Target);            // set by content
//         c.Field("IsHollowEvent", &HollowOutMask::IsHollowEvent);  // set by content, and seen by scripts
//         c.Function("SetTarget", &HollowOutMask::SetTarget);       // only for scripts
//     });
//
// The constructor only enlists the class; descriptions run at engine start, by name, but each base before the classes that
// derive from it.
template <class T>
class Class : detail::Registration {
public:
    using Describer = void (*)(Builder<T>&);

    Class(const char* name, Describer describer) : Registration(detail::InfoOf<T>, name, &Run), m_Describer(describer) {}
    // An enumeration whose members are called as in C++. Leaves out members whose value isn't from -1 to 126.
    explicit Class(const char* name)
        requires std::is_enum_v<T>
        : Class(name, [](Builder<T>& c) { c.AllValues(); }) {}

    static const ClassInfo& Info() { return detail::InfoOf<T>; }

private:
    static void Run(const Registration& self) {
        Builder<T> builder(self.Info);
        static_cast<const Class&>(self).m_Describer(builder);
    }

    Describer m_Describer;
};

template <class T>
class Builder {
public:
    explicit Builder(ClassInfo& info) : m_Info(info) {
        info.Type = &typeid(T);
        if constexpr (std::is_base_of_v<Object, T>) {
            if constexpr (std::is_default_constructible_v<T>)
                info.ConstructObject = []() -> Object* { return new T; };
            info.FromObject = [](Object* object) -> void* { return static_cast<T*>(object); };
            DetectHooks();
        } else if constexpr (std::is_class_v<T>) {
            if constexpr (std::is_default_constructible_v<T>)
                info.Construct = []() -> void* { return new T; };
            info.Delete = [](void* instance) { delete static_cast<T*>(instance); };
        }
    }

    // Names the base class, whose fields and script members this class gets, too. Comes first in a description.
    template <class B> void Base() {
        static_assert(std::is_base_of_v<B, T> && !std::is_same_v<B, T>);
        static_assert(std::is_base_of_v<Object, B> || !std::is_base_of_v<Object, T>);
        m_Info.Inherit(detail::InfoOf<B>);
    }
    // How error texts name the class, where that differs from its script name.
    void Label(std::string label) { m_Info.Label = std::move(label); }
    // The order of the per-frame hooks, lower numbers first. Derived classes inherit it.
    void FrameOrder(int order) { m_Info.FrameOrder = order; }
    void LateOrder(int order) { m_Info.LateOrder = order; }
    // An object has at most one component of this class and its derived classes. That component can't be destroyed without the
    // object. Adding one of a more derived class replaces it: the new one takes over its stored values and its Id, so references
    // to the old one then refer to the new one.
    void OnlyOne() { m_Info.OnlyOne = &m_Info; }

    // Registers a field that scenes, templates and settings fill, and that is copied with the object.
    template <class V, class C> void Saved(std::string name, V C::* field) {
        static_assert(std::is_base_of_v<C, T>);
        const V T::* own = field;
        std::ptrdiff_t offset = std::bit_cast<std::ptrdiff_t>(own);
        if constexpr (std::is_base_of_v<Object, T>)
            offset -= Bind::OffsetOfObject<T>();
        m_Info.Fields.push_back({std::move(name), &detail::TypeConstant<V>, static_cast<std::int32_t>(offset)});
    }
    // Like Saved, for a field that content has to set: the class can't work without it.
    template <class V, class C> void Needed(std::string name, V C::* field) {
        Saved(std::move(name), field);
        m_Info.Fields.back().IsNeeded = true;
    }
    // Like Saved, for a text that is one of a fixed set of names.
    template <class C> void OneOf(std::string name, std::string C::* field, std::vector<std::string_view> (*choices)()) {
        Saved(std::move(name), field);
        m_Info.Fields.back().Choices = choices;
    }
    // A saved field that scripts see, too. They read it directly, or through the getter if there is one, and write it
    // through the setter if there is one; a null setter makes it read-only for them.
    template <class V, class C> void Field(std::string name, V C::* field) {
        Saved(name, field);
        Variable(std::move(name), field);
    }
    template <class V, class C, class S> void Field(std::string name, V C::* field, S setter) {
        Saved(name, field);
        m_Info.Members.push_back(Bind::Variable<T>(std::move(name), field, setter));
    }
    template <class V, class C, class G, class S> void Field(std::string name, V C::* field, G getter, S setter) {
        Saved(name, field);
        Property(std::move(name), getter, setter);
    }
    // Leaves out a saved field of a base class: this class computes it from other fields.
    void NotSaved(std::string_view name) {
        std::erase_if(m_Info.Fields, [name](const StoredField& field) { return field.Name == name; });
    }
    template <auto Hook> void AfterRead() {
        m_Info.AfterRead = [](void* instance) { (FromInstance(instance).*Hook)(); };
    }
    template <auto Hook> void BeforeWrite() {
        m_Info.BeforeWrite = [](void* instance) { (FromInstance(instance).*Hook)(); };
    }

    // Assets: a content file with one of these endings (".png .jpg") becomes an asset of this class. The field
    // gets the file's bytes or, when it refers to an asset, the asset that its class makes of the same file.
    void MadeFrom(std::string endings, std::string field) {
        m_Info.FileEndings = std::move(endings);
        m_Info.FileField = std::move(field);
    }

    // One member of an enumeration.
    void Value(std::string name, T value)
        requires std::is_enum_v<T>
    {
        m_Info.Values.emplace_back(std::move(name), static_cast<std::int64_t>(value));
    }

    // All members, with their names in C++. Finds only values from -1 to 126.
    void AllValues()
        requires std::is_enum_v<T>
    {
        [this]<int... I>(std::integer_sequence<int, I...>) {
            (AddValue(detail::NameOfValue<static_cast<T>(I - 1)>(), I - 1), ...);
        }(std::make_integer_sequence<int, 128>());
    }

    // For scripts: a constructor; a member or static function (a second one with the same name is an overload); a
    // member or static variable; and a property, whose access calls functions.
    template <class... A> void New() { m_Info.Members.push_back(Bind::Constructor<T, A...>()); }
    template <class F, class... D> void Function(std::string name, F function, Defaults<D...> defaults = {}) {
        m_Info.Members.push_back(Bind::Function<T>(std::move(name), function, std::move(defaults)));
    }
    template <class V> void Variable(std::string name, V variable) {
        m_Info.Members.push_back(Bind::Variable<T>(std::move(name), variable));
    }
    template <class G> void Property(std::string name, G getter) {
        m_Info.Members.push_back(Bind::Property<T>(std::move(name), getter, nullptr));
    }
    template <class G, class S> void Property(std::string name, G getter, S setter) {
        m_Info.Members.push_back(Bind::Property<T>(std::move(name), getter, setter));
    }
    // For the functions registered above that have this name, or for all of them: a wrong number or type of arguments always
    // gives the error text "invalid arguments to method: ...".
    void OneErrorText(std::string_view function = {}) { Bind::OneErrorText(m_Info.Members, function); }

private:
    static T& FromInstance(void* instance) {
        if constexpr (std::is_base_of_v<Object, T>)
            return *static_cast<T*>(static_cast<Object*>(instance));
        else
            return *static_cast<T*>(instance);
    }

    // A class gets a per-frame call only if it, or a base, overrides the hook. The hooks have to be public for this.
    void DetectHooks() {
        if constexpr (std::is_base_of_v<Behaviour, T>) {
            using Default = void (Behaviour::*)();
            m_Info.HasFrame = !std::is_same_v<decltype(&T::OnFrame), Default>;
            m_Info.HasLateFrame = !std::is_same_v<decltype(&T::OnLateFrame), Default>;
            m_Info.HasPhysicsStep = !std::is_same_v<decltype(&T::OnPhysicsStep), Default>;
        }
    }

    void AddValue(std::string_view name, int value) {
        if (!name.empty())
            m_Info.Values.emplace_back(name, value);
    }

    ClassInfo& m_Info;
};

/*
 * Turns the class descriptions scattered over the program into one checked table, which the static
 * lookups by name, by C++ type and as a whole list then read. Constructors that run before engine
 * start only link themselves into two lists, one of registrations and one of classes that the code
 * mentions. DescribeAll joins the two, runs the descriptions and then derives copy steps, hook
 * lists and family numbers. Its stages build on each other, so their order matters.
 */
#include "engine/object/Class.h"

#include "engine/base/EnumNames.h"

#include <cxxabi.h>

#include <algorithm>
#include <stdexcept>
#include <typeindex>
#include <unordered_map>
#include <utility>

namespace {

// The keys of ByName are views into each ClassInfo's own Name, so a name must not change once it
// is in here.
struct Registry {
    std::vector<const ClassInfo*> All;
    std::unordered_map<std::string_view, const ClassInfo*> ByName;
    std::unordered_map<std::type_index, const ClassInfo*> ByType;
};

// Never destroyed: objects that are destroyed at the end of the process still ask for their class.
Registry& Classes() {
    static Registry& registry = *new Registry;
    return registry;
}

// Has to be null before any constructor runs: ClassInfo objects link themselves in during static
// initialization, in no fixed order across files.
constinit const ClassInfo* s_LastMentioned = nullptr;

int DepthOf(const ClassInfo& info) {
    int depth = 0;
    for (const ClassInfo* base = info.Base; base; base = base->Base)
        ++depth;
    return depth;
}

// Follows nested lists down to their innermost element. Type is set when a Builder is made for the
// class, so null here means that no description ran.
void RequireRegistered(const FieldType& type, const ClassInfo& owner, const std::string& field) {
    if (type.Element)
        RequireRegistered(*type.Element, owner, field);
    else if (type.GetClass && !type.GetClass().Type)
        throw std::logic_error("Field " + field + " of " + owner.Name + " has a class that is not registered.");
}

}  // namespace

// Every ClassInfo puts itself at the front of the list of mentioned classes, registered or not.
// That is how DescribeAll finds those without a registration.
ClassInfo::ClassInfo(const char* mentionedAs) : m_MentionedAs(mentionedAs), m_NextMentioned(std::exchange(s_LastMentioned, this)) {}

const StoredField* ClassInfo::FindField(std::string_view name) const {
    // The last one counts: a class may have a field of the same name as one of its base, which comes first.
    for (std::size_t i = Fields.size(); i-- > 0;)
        if (Fields[i].Name == name)
            return &Fields[i];
    return nullptr;
}

const ClassInfo* ClassInfo::Find(std::string_view name) {
    const auto found = Classes().ByName.find(name);
    return found == Classes().ByName.end() ? nullptr : found->second;
}

const ClassInfo* ClassInfo::Find(const std::type_info& type) {
    const auto found = Classes().ByType.find(type);
    return found == Classes().ByType.end() ? nullptr : found->second;
}

const std::vector<const ClassInfo*>& ClassInfo::All() { return Classes().All; }

bool ClassInfo::IsBelow(const ClassInfo& other) const {
    for (const ClassInfo* info = this; info; info = info->Base)
        if (info == &other)
            return true;
    return false;
}

// Describes the base first if that hasn't happened yet, so its fields are complete before they are
// copied, whatever the order of names.
void ClassInfo::Inherit(const ClassInfo& base) {
    detail::Registration::Run(const_cast<ClassInfo&>(base));
    if (!base.m_Registration)
        throw std::logic_error("The base of " + Name + " is not registered.");
    // The assignment below replaces the whole list, so fields added earlier would be lost.
    if (!Fields.empty())
        throw std::logic_error("The base of " + Name + " has to come first in its description.");
    Base = &base;
    // These are copies: the class can then append fields, leave some out or set another order
    // without touching its base. OnlyOne still points to the class that declared it.
    Fields = base.Fields;
    FrameOrder = base.FrameOrder;
    LateOrder = base.LateOrder;
    OnlyOne = base.OnlyOne;
}

// Throws if the type derives in C++ from a registered class that isn't among the bases in this class's description. Bases
// that aren't registered are passed over, and their own bases checked.
void ClassInfo::RequireBases(const std::type_info& type) const {
    // A registered base ends the walk, since DescribeAll checks that class in its own turn. IsA
    // walks the Base pointers here, as no class has a number yet.
    const auto require = [this](const std::type_info& base) {
        const ClassInfo* const info = Find(base);
        if (!info)
            RequireBases(base);
        else if (!IsA(*info))
            throw std::logic_error("The description of " + Name + " doesn't say Base<" + info->Name + ">.");
    };
    // In the Itanium C++ ABI, this type stands for a single public, non-virtual base at offset 0,
    // and the one below for other sets of bases. A class without bases matches neither, which ends
    // the recursion.
    if (const auto* const one = dynamic_cast<const abi::__si_class_type_info*>(&type))
        require(*one->__base_type);
    else if (const auto* const several = dynamic_cast<const abi::__vmi_class_type_info*>(&type))
        for (unsigned i = 0; i < several->__base_count; ++i)
            require(*several->__base_info[i].__base_type);
}

bool ClassInfo::HoldsReadHooks(const FieldType& type) {
    return type.Element ? HoldsReadHooks(*type.Element) : type.Kind == FieldKind::Record && type.GetClass().m_HasReadHooks;
}

bool ClassInfo::LooksForReadHooks() const {
    return AfterRead || BeforeWrite || (Base && Base->m_HasReadHooks) ||
           std::ranges::any_of(Fields, [](const StoredField& field) { return HoldsReadHooks(*field.Type); });
}

// Needs the final m_HasReadHooks flags. RecordsWithHooks points into Fields, so Fields must not
// change afterwards.
void ClassInfo::GatherSteps() {
    for (const StoredField& field : Fields) {
        const FieldType& type = *field.Type;
        const bool isPlain = IsPlain(type.Kind);
        CopyStep* const last = CopySteps.empty() ? nullptr : &CopySteps.back();
        // Joins plain fields that touch: offsets 8 and 12 with 4 bytes each become one step of 8
        // bytes at 8. A plain field at 24 then starts a new step, because 8 + 8 is 16.
        if (isPlain && last && !last->Type && field.Offset == last->Offset + static_cast<std::int32_t>(last->Size))
            last->Size += type.Size;
        else
            CopySteps.push_back({field.Offset, type.Size, isPlain ? nullptr : &type});
        if (HoldsReadHooks(type))
            RecordsWithHooks.push_back(&field);
    }
    // Complete only because DescribeAll handles bases before the classes derived from them.
    if (Base) {
        AllAfterRead = Base->AllAfterRead;
        AllBeforeWrite = Base->AllBeforeWrite;
    }
    if (AfterRead)
        AllAfterRead.push_back(AfterRead);
    if (BeforeWrite)
        AllBeforeWrite.push_back(BeforeWrite);
}

void ClassInfo::DescribeAll() {
    Registry& classes = Classes();
    // The list is filled near the end of the first run, so it also marks that the work is done.
    if (!classes.All.empty())
        return;

    std::vector<ClassInfo*> all;
    for (detail::Registration* entry = detail::Registration::First; entry; entry = entry->Next) {
        // All infos get their registration before any description runs, because Inherit takes a
        // base without one as not registered.
        entry->Info.m_Registration = entry;
        all.push_back(&entry->Info);
    }
    // By name first, so that nothing depends on the order in which the linker found them.
    std::sort(all.begin(), all.end(),
              [](const ClassInfo* a, const ClassInfo* b) { return std::string_view(a->m_Registration->Name) < b->m_Registration->Name; });
    for (const ClassInfo* info = s_LastMentioned; info; info = info->m_NextMentioned)
        if (!info->m_Registration)
            throw std::logic_error(std::string("A class is used, but its s_Class is defined nowhere: ") + info->m_MentionedAs);
    for (ClassInfo* info : all)
        detail::Registration::Run(*info);
    // Depth is known only now that the descriptions have set Base. GatherSteps and NumberFamilies
    // rely on bases coming first.
    std::sort(all.begin(), all.end(), [](const ClassInfo* a, const ClassInfo* b) {
        const int depthA = DepthOf(*a), depthB = DepthOf(*b);
        return depthA != depthB ? depthA < depthB : a->Name < b->Name;
    });

    for (ClassInfo* info : all) {
        if (!classes.ByName.emplace(info->Name, info).second)
            throw std::logic_error("Two classes are registered as " + info->Name + ".");
        classes.ByType.emplace(*info->Type, info);
        if (!info->Values.empty())
            EnumNames::Register(*info->Type, info->Values);
        for (const StoredField& field : info->Fields)
            RequireRegistered(*field.Type, *info, field.Name);
        if (!info->FileField.empty() && !info->FindField(info->FileField))
            throw std::logic_error(info->Name + " is made from files, but has no field " + info->FileField + ".");
    }
    // A loop of its own, because RequireBases looks bases up by type and so needs all classes in
    // ByType.
    for (const ClassInfo* info : all)
        info->RequireBases(*info->Type);
    // A record may hold a list of its own kind, so this goes round until nothing new is found.
    for (bool again = true; again;) {
        again = false;
        // If A holds B, B holds C and only C has a hook, rounds in that order mark C, then B, then
        // A, and a fourth finds nothing. Flags are never cleared, so it ends.
        for (ClassInfo* info : all)
            if (!info->m_HasReadHooks && info->LooksForReadHooks())
                again = info->m_HasReadHooks = true;
    }
    for (ClassInfo* info : all)
        info->GatherSteps();
    classes.All.assign(all.begin(), all.end());
    detail::Registration::NumberFamilies(all);
}

namespace detail {

constinit Registration* Registration::First = nullptr;

Registration::Registration(ClassInfo& info, const char* name, void (*describe)(const Registration&))
    : Info(info), Name(name), Describe(describe), Next(First) {
    // Nothing may be written to the info yet: it may still have to be constructed itself.
    First = this;
}

// The name doubles as the mark that a class was described. It is set before Describe is called, so
// a nested call for the same class returns at once.
void Registration::Run(ClassInfo& info) {
    if (!info.m_Registration || !info.Name.empty())
        return;
    info.Name = info.m_Registration->Name;
    info.m_Registration->Describe(*info.m_Registration);
    if (info.Label.empty())
        info.Label = info.Name;
}

// Computes m_Family from the leaves of the class tree up, then m_Place from its roots down.
void Registration::NumberFamilies(const std::vector<ClassInfo*>& basesFirst) {
    // Example: B and C derive from A, and D from B. Going backwards gives D and C a family of 1, B
    // 2 and A 4.
    for (auto info = basesFirst.rbegin(); info != basesFirst.rend(); ++info) {
        ++(*info)->m_Family;
        if ((*info)->Base)
            const_cast<ClassInfo*>((*info)->Base)->m_Family += (*info)->m_Family;
    }
    std::uint32_t nextPlace = 1;
    std::unordered_map<const ClassInfo*, std::uint32_t> nextBelow;
    // In that example A gets place 1, B 2, D 3 and C 4. IsA(B) then holds for D, as 3 - 2 < 2, but
    // not for C, as 4 - 2 is 2; for A the unsigned difference wraps to a huge number.
    for (ClassInfo* info : basesFirst) {
        std::uint32_t& next = info->Base ? nextBelow[info->Base] : nextPlace;
        info->m_Place = next;
        next += info->m_Family;
        nextBelow[info] = info->m_Place + 1;
    }
}

}  // namespace detail

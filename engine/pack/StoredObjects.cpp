/*
 * Makes live objects from a pack's data. ShapeAt matches a stored shape with the program's class
 * and keeps the result as a list of fields with offsets; Values then reads the data in the order
 * of that list, writes into the objects and skips what the program doesn't have. MakeAsset makes
 * single assets and templates, MakeScene fills a scene, and both templates and scenes go through
 * MakeTree. Assets and templates are registered before their values are read, so that references
 * can lead back to them. Damaged data ends in an exception.
 */
#include "engine/pack/StoredObjects.h"

#include "engine/log/Log.h"
#include "engine/math/Curve.h"
#include "engine/object/Asset.h"
#include "engine/object/Class.h"
#include "engine/object/Fields.h"
#include "engine/object/SceneBuilder.h"
#include "engine/object/SceneObject.h"
#include "engine/pack/PackedValues.h"

#include <algorithm>

// A field of the data, and where it is in the object.
struct StoredObjects::Field {
    // A view into the texts of the PackFile, valid only as long as that exists.
    std::string_view Letters;          // its type in the data
    const FieldType* Type = nullptr;   // null: skipped
    std::int32_t Offset = 0;
    // Bytes to copy as they are, 0 if the type isn't plain. A size of 1 goes through Values::Read
    // by kind, where a Bool becomes true for any byte but 0.
    std::uint32_t PlainSize = 0;
};

struct StoredObjects::Shape {
    const ClassInfo* Class = nullptr;  // null: the program doesn't have it
    std::vector<Field> Fields;
};

namespace {

// Lists add the letters of their element: a list of lists of text gives "[[t". For a record only
// the letter is compared; ReadRecord checks the class with each value.
std::string LettersOf(const FieldType& type) {
    const std::string letter(1, PackFormat::LetterOf(type.Kind));
    return type.Element ? letter + LettersOf(*type.Element) : letter;
}

// Words for the log. Lists recurse, so "[i" becomes "list of whole number"; an empty type ends in
// the default.
std::string KindName(std::string_view letters) {
    switch (letters.empty() ? '?' : letters[0]) {
    case 'b': return "yes or no";
    case 'i':
    case 'l': return "whole number";
    case 'f':
    case 'd': return "number";
    case 't': return "text";
    case 'e': return "enumeration";
    case '2':
    case '3':
    case '4': return "vector";
    case 'q': return "rotation";
    case 'c': return "colour";
    case 'r': return "rectangle";
    case 'k': return "curve";
    case '@': return "reference";
    case '[': return "list of " + KindName(letters.substr(1));
    case '{': return "record";
    default: return "something unknown";
    }
}

}  // namespace

// Reads the values of one asset, scene or template.
class StoredObjects::Values {
public:
    // `things` is what references within a tree lead to. It is null for a single asset, where such
    // a reference counts as damage.
    Values(StoredObjects& pack, PackReader& in, std::vector<Object*>* things) : m_Pack(pack), m_In(in), m_Things(things) {}

    // Fills the fields of an object or a record. If `instance` is null, the values are skipped.
    void Read(const Shape& shape, void* instance) {
        const Deeper deeper(*this);
        // Even without an instance the fields must be gone through, or the reader wouldn't stand
        // at the next value.
        if (!instance) {
            for (const Field& field : shape.Fields)
                Skip(field.Letters);
            return;
        }
        for (const Field& field : shape.Fields) {
            char* value = static_cast<char*>(instance) + field.Offset;
            if (!field.Type)
                Skip(field.Letters);
            else if (field.PlainSize > 1)
                std::memcpy(value, m_In.Bytes(field.PlainSize), field.PlainSize);
            else
                Read(*field.Type, value);
        }
    }

private:
    // Counts the nesting for as long as it lives. An object's field that is a list of lists
    // reaches 3: one for the object, one for each list. Skip passes the depth on to PackedValues,
    // so skipped values count against the same limit.
    struct Deeper {
        explicit Deeper(Values& values) : Depth(values.m_Depth) {
            if (++Depth > PackedValues::MaxDepth)
                PackReader::Damaged();
        }
        ~Deeper() { --Depth; }
        int& Depth;
    };

    void Read(const FieldType& type, void* value) {
        switch (type.Kind) {
        case FieldKind::Bool: *static_cast<bool*>(value) = m_In.Byte() != 0; break;
        case FieldKind::Text: *static_cast<std::string*>(value) = m_In.Text(); break;
        case FieldKind::Curve: ReadCurve(static_cast<Curve*>(value)); break;
        case FieldKind::Reference: ReadReference(type, value); break;
        case FieldKind::List: ReadList(type, value); break;
        case FieldKind::Record: ReadRecord(type, value); break;
        default: std::memcpy(value, m_In.Bytes(type.Size), type.Size);
        }
    }

    void ReadCurve(Curve* curve) {
        // The initializers of one declaration run from left to right, so the first byte is
        // `before`. As arguments of one call, the two reads would have no fixed order.
        const auto before = static_cast<WrapMode>(m_In.Byte()), after = static_cast<WrapMode>(m_In.Byte());
        std::vector<CurveKey> keys(m_In.CountOf(sizeof(CurveKey)));
        const std::size_t bytes = keys.size() * sizeof(CurveKey);
        // An empty vector may have a null data pointer, which memcpy must not get.
        if (bytes)
            std::memcpy(keys.data(), m_In.Bytes(bytes), bytes);
        curve->Before = before;
        curve->After = after;
        curve->SetKeys(std::move(keys));
    }

    void ReadReference(const FieldType& type, void* field) {
        // The lowest bit tells where the reference leads. 0 is none; 5 is odd and means
        // (*m_Things)[2], since 5 / 2 is 2; 6 is even and means the asset at place 2, since 6 / 2
        // - 1 is 2.
        const std::uint32_t number = m_In.Count();
        Object* target = nullptr;
        if (number & 1) {
            if (!m_Things || number / 2 >= m_Things->size())
                PackReader::Damaged();
            // Null when the component's class isn't in this program; the field then stays empty
            // without a message here.
            target = (*m_Things)[number / 2];
        } else if (number) {
            target = m_Pack.m_Assets.GetAsset(number / 2 - 1);
        }
        // A field for a component may refer to a template: it gets the template's component of that class.
        const ClassInfo& wanted = type.GetClass();
        if (target && !target->GetClass().IsA(wanted))
            if (target->GetClass().IsA(Class<SceneObject>::Info()) && wanted.IsA(Class<Component>::Info()))
                target = static_cast<SceneObject*>(target)->GetComponent(wanted);
        // Reports only targets of a wrong class. If GetComponent gave null above, the field is
        // emptied silently.
        if (target && !target->GetClass().IsA(wanted)) {
            Log::Error(m_Pack.m_File.Name() + ": a reference to a " + wanted.Name + " leads to \"" + target->Name() + "\", a " +
                       target->GetClass().Name + "; it stays empty");
            target = nullptr;
        }
        Fields::SetReference(type, field, target);
    }

    void ReadList(const FieldType& type, void* list) {
        const Deeper deeper(*this);
        const FieldType& element = *type.Element;
        const auto plainSize = static_cast<std::uint32_t>(PackFormat::PlainSize(PackFormat::LetterOf(element.Kind)));
        const std::uint32_t count = m_In.CountOf(std::max(plainSize, 1u));
        // Adds up the memory of all lists read by this Values, nested ones included, and is
        // checked before Resize takes any. Elements can be larger in memory than in the data. The
        // product needs 64 bits: 2^28 elements of 32 bytes are 2^33 bytes.
        m_ListBytes += static_cast<std::uint64_t>(count) * element.Size;
        if (m_ListBytes > PackFormat::MaxListBytes)
            PackReader::Damaged();
        // Resize comes before any writing, as it returns where the first element is. Plain
        // elements are then copied together, others are read one by one, in steps of their size in
        // memory.
        auto* value = static_cast<char*>(type.Resize(list, count));
        if (plainSize && count)
            std::memcpy(value, m_In.Bytes(std::size_t{count} * plainSize), std::size_t{count} * plainSize);
        else
            for (std::uint32_t i = 0; i < count; ++i, value += element.Size)
                Read(element, value);
    }

    void ReadRecord(const FieldType& type, void* record) {
        // The data tells the shape of each record. If its class isn't exactly the field's, the
        // null instance makes Read skip the values, and the record keeps what it had.
        const Shape& shape = m_Pack.ShapeAt(m_In.Count());
        Read(shape, shape.Class == &type.GetClass() ? record : nullptr);
    }

    void Skip(std::string_view letters) { PackedValues(m_Pack.m_File).Skip(m_In, letters, m_Depth); }

    StoredObjects& m_Pack;
    PackReader& m_In;
    std::vector<Object*>* m_Things;
    std::uint64_t m_ListBytes = 0;
    int m_Depth = 0;
};

// One empty slot for each stored shape, filled by ShapeAt on first use.
StoredObjects::StoredObjects(PackFile& file, AssetSource& assets) : m_File(file), m_Assets(assets), m_Shapes(file.Shapes().size()) {}

// Defined here because deleting the shapes needs the complete type Shape, which is defined above.
StoredObjects::~StoredObjects() = default;

// Since the result is kept, the errors below are logged once for a shape, not for each object.
// Shapes are allocated singly and stay where they are, so MakeTree can hold pointers to them while
// others are added.
const StoredObjects::Shape& StoredObjects::ShapeAt(std::uint32_t index) {
    if (index >= m_Shapes.size())
        PackReader::Damaged();
    if (m_Shapes[index])
        return *m_Shapes[index];

    const PackFile::Shape& stored = m_File.Shapes()[index];
    const std::string className(stored.Class);
    auto shape = std::make_unique<Shape>();
    shape->Class = ClassInfo::Find(stored.Class);
    if (!shape->Class)
        Log::Error(m_File.Name() + ": this program has no class " + className + "; it is left out");
    for (const PackFile::Field& stands : stored.Fields) {
        // Type stays null unless both name and letters match. The field is added to the list even
        // then, because its values are in the data and must be skipped in their turn.
        Field field{stands.Type};
        const StoredField* wanted = shape->Class ? shape->Class->FindField(stands.Name) : nullptr;
        const std::string fieldName = className + "." + std::string(stands.Name);
        if (wanted && stands.Type == LettersOf(*wanted->Type)) {
            field.Type = wanted->Type;
            field.Offset = wanted->Offset;
            // Type[0] exists: the type equals the result of LettersOf, which has at least one
            // letter.
            field.PlainSize = static_cast<std::uint32_t>(PackFormat::PlainSize(stands.Type[0]));
        } else if (wanted) {
            Log::Error(m_File.Name() + ": " + fieldName + " is stored as " + KindName(stands.Type) + ", this program wants " +
                       KindName(LettersOf(*wanted->Type)) + "; it keeps its default");
        } else if (shape->Class) {
            Log::Error(m_File.Name() + ": this program has no field " + fieldName + "; it is left out");
        }
        shape->Fields.push_back(field);
    }
    m_Shapes[index] = std::move(shape);
    return *m_Shapes[index];
}

void StoredObjects::MakeAsset(std::uint32_t place, std::string_view data) {
    const PackFile::Asset& stored = m_File.Assets()[place];
    if (stored.Class == Class<SceneObject>::Info().Name) {
        SceneBuilder builder;
        // MakeTree returns null for a tree without objects, but a template needs a root.
        if (!MakeTree(builder, data, place))
            PackReader::Damaged();
        ObjectTable::Own(*builder.Finish());
        return;
    }

    PackReader in(data);
    const Shape& shape = ShapeAt(in.Count());
    if (!shape.Class || !shape.Class->ConstructObject || !shape.Class->IsA(Class<Asset>::Info()))
        throw PackError("this program can't make a " + std::string(stored.Class));
    if (shape.Class != ClassInfo::Find(stored.Class))  // Load<T> casts to the table's class: a hostile pack may have another class here
        PackReader::Damaged();
    Object* asset = shape.Class->ConstructObject();
    try {
        ObjectTable::Own(*asset);
        asset->SetName(std::string(stored.Name));
        // Comes before the values, since a reference in them may lead back to this asset, directly
        // or through others.
        m_Assets.SetAsset(place, asset);
        Values(*this, in, nullptr).Read(shape, asset);
        Fields::RunAfterRead(*shape.Class, asset);
    } catch (...) {
        // Also reached when a function that runs after reading throws, as PackManifest::Mend does
        // for a bad pack name.
        DestroyNow(asset);
        throw;
    }
}

void StoredObjects::MakeScene(std::string_view data, Scene& into) {
    SceneBuilder builder(&into);
    // The place -1 stands for no asset: nothing is registered, and the tree may be empty or have
    // several roots.
    MakeTree(builder, data, -1);
    builder.Finish();
}

// Makes all objects and components first and fills them then, since any may refer to any.
Object* StoredObjects::MakeTree(SceneBuilder& builder, std::string_view data, std::int64_t assetPlace) {
    PackReader in(data);
    std::vector<SceneObject*> objects(in.CountOf(4));
    if (objects.size() > PackFormat::MaxObjects)
        PackReader::Damaged();
    // Each object followed by its components, which is the order that references count in. If the
    // first object has two components, they are at 1 and 2, and the second object is at 3, so the
    // data refers to it as 3 * 2 + 1 = 7.
    std::vector<Object*> things;
    std::vector<std::pair<const Shape*, Component*>> components;
    things.reserve(objects.size() * 2);
    components.reserve(objects.size());

    for (std::size_t i = 0; i < objects.size(); ++i) {
        std::string name(in.Text());
        const std::uint8_t flags = in.Byte();
        // 0 is no parent, other numbers are one above the parent's index: 3 means objects[2].
        // Parents must come before their children, as the pointer is used at once.
        const std::uint32_t parent = in.Index(i + 1);
        if (assetPlace >= 0 && (parent == 0) != (i == 0))
            PackReader::Damaged();  // a template has one root
        SceneObject* object = objects[i] = builder.AddObject(std::move(name), parent ? objects[parent - 1] : nullptr);
        things.push_back(object);
        // Keeps the layer within 0 to 31; a stored 33 becomes 1.
        if (flags & PackFormat::HasLayer)
            object->SetLayer(in.Byte() & 31);
        if (flags & PackFormat::HasTag)
            object->SetTag(std::string(in.Text()));
        if (flags & PackFormat::SwitchedOff)
            object->SetActive(false);

        // Where this object's own components begin, so that the check for OnlyOne doesn't look at
        // those of other objects.
        const std::size_t firstComponent = things.size();
        for (std::uint32_t count = in.CountOf(1); count; --count) {
            const Shape& shape = ShapeAt(in.Count());
            Component* component = nullptr;
            if (shape.Class && shape.Class->OnlyOne)  // a second such component could destroy the first, which is in `things`
                for (std::size_t own = firstComponent; own < things.size(); ++own)
                    if (things[own] && things[own]->GetClass().IsA(*shape.Class->OnlyOne))
                        PackReader::Damaged();
            if (shape.Class == &Class<Transform>::Info())
                component = &object->GetTransform();  // every object has one from the start
            else if (shape.Class)
                component = builder.AddComponent(*object, *shape.Class);
            // Added even when null: leaving out a component of an unknown class would shift the
            // numbers of all things after it. Its values are skipped below.
            things.push_back(component);
            components.emplace_back(&shape, component);
            if (components.size() > PackFormat::MaxObjects)
                PackReader::Damaged();
        }
    }

    // Registered once all objects exist but before values are read, as in MakeAsset, since a
    // component may refer to its own template.
    if (assetPlace >= 0 && !objects.empty())
        m_Assets.SetAsset(static_cast<std::uint32_t>(assetPlace), objects[0]);
    // One Values serves all components, so the limit on list memory holds for the whole tree.
    Values values(*this, in, &things);
    // Values lie in the order in which the components were listed. Read takes a void pointer and
    // adds offsets to it, so the cast to Object* gives it the same kind of address as MakeAsset
    // does.
    for (const auto& [shape, component] : components)
        values.Read(*shape, static_cast<Object*>(component));
    return objects.empty() ? nullptr : objects[0];
}

/*
 * Bakes the ground for each NavMeshSurface from the colliders on its node and below, and adds the
 * result to the component as a field "Baked", to be written like fields from content. The baking
 * therefore has to come before the components are written. Settings, sizes and positions pass
 * through Read, which converts them with the writer's own WriteValue, so that the ground is baked
 * from the same values that end up in the pack. Meshes are read once for each asset and kept in
 * m_Meshes for further colliders.
 */
#include "tools/omni-pack/DataWriter.h"

#include "engine/math/Quaternion.h"

#include <algorithm>
#include <cstring>
#include <type_traits>

namespace {

// These overloads turn results of the baker back into content values, in the form that WriteValue
// takes.
ContentValue ValueOf(float number) { return {.What = ContentValue::Kind::Number, .Number = number}; }
ContentValue ValueOf(int number) { return {.What = ContentValue::Kind::Number, .Number = static_cast<double>(number)}; }
ContentValue ValueOf(const Vector3& v) { return {.What = ContentValue::Kind::Table, .Items = {ValueOf(v.x), ValueOf(v.y), ValueOf(v.z)}}; }
ContentValue ValueOf(ContentThing* thing) { return {.What = ContentValue::Kind::Thing, .Thing = thing}; }
// Calls itself for lists in lists. The overloads for numbers must stay above it, because a call
// with a float or int in a template finds only what is declared before.
template <class T> ContentValue ValueOf(const std::vector<T>& list) {
    ContentValue value{.What = ContentValue::Kind::Table};
    value.Items.reserve(list.size());
    for (const T& item : list)
        value.Items.push_back(ValueOf(item));
    return value;
}

// An object is on unless Active is plainly false; a missing Active, or one of another kind, counts
// as on. Parents aren't looked at here.
bool IsOn(const ContentThing& object) {
    return std::ranges::none_of(object.Body.Fields, [](const ContentMember& field) {
        return field.Name == "Active" && field.Value.What == ContentValue::Kind::Bool && !field.Value.Bool;
    });
}

}  // namespace

// Reads a field, or returns `otherwise` when it is missing or wrong. What is wrong is reported later, when the field is written.
template <class T>
T DataWriter::Read(const ListedClass& type, const std::vector<Given>& fields, std::string_view name, T otherwise) {
    // A field that the class doesn't list gives `otherwise` too, even if the content has it.
    const ListedField* const field = type.Find(name);
    const auto given = std::ranges::find_if(fields, [name](const Given& one) { return one.Field->Name == name; });
    if (!field || given == fields.end())
        return otherwise;
    // WriteValue reports what is wrong by adding to Problems. The count before tells whether this
    // value was good, and cutting the list back to it keeps the same problem from being told
    // twice.
    const std::size_t problems = Problems.size();
    PackWriter written;
    WriteValue(given->Field->Value, field->Type.Letters, field->Type.Class, written);
    const bool isGood = Problems.size() == problems;
    Problems.resize(problems);
    if (!isGood)
        return otherwise;
    // T must have the layout that the field's letters write, as the bytes are copied with no
    // conversion. A rotation given in degrees comes back as a Quaternion.
    PackReader reader(written.Data);
    const auto take = [&reader]<class V>(V& value) { std::memcpy(&value, reader.Bytes(sizeof value), sizeof value); };
    // A list begins with its count. {{0, 1, 2}, {2, 3, 0}} is read as 2, then 3 and its numbers,
    // then 3 and its numbers.
    if constexpr (requires { typename T::value_type; }) {
        otherwise.resize(reader.Count());
        for (auto& value : otherwise)
            if constexpr (requires { typename T::value_type::value_type; }) {
                value.resize(reader.Count());
                std::ranges::for_each(value, take);
            } else {
                take(value);
            }
    } else {
        take(otherwise);
    }
    return otherwise;
}

// Multiplies the placements from the root down to this node, with the outermost on the left. A
// node without a parent ends the recursion.
Matrix DataWriter::PlacementOf(std::size_t place) {
    const Node& node = m_Nodes[place];
    // A copy, since the fields of the object itself are added to those of its first component.
    // Read takes the first match, so the component's own fields win.
    std::vector<Given> fields = node.Components[0].Fields;
    for (const ContentMember& field : node.Thing->Body.Fields)
        fields.push_back({&field, node.Thing});
    const ListedClass& type = *node.Components[0].Class;
    const Matrix own = Matrix::Placement(Read(type, fields, "LocalPosition", Vector3()), Read(type, fields, "LocalRotation", Quaternion()),
                                         Read(type, fields, "LocalScale", Vector3::One));
    return node.Parent ? PlacementOf(node.Parent - 1) * own : own;
}

// The part of the content that describes a component.
const ContentThing& DataWriter::ThingOf(std::size_t node, std::size_t place) const {
    // Searches the map against its direction, from place to thing. The component must have come
    // from content, because the result is used without a check.
    const auto isMeant = [&](const auto& known) { return known.second == std::pair(node, place); };
    return *std::ranges::find_if(m_ComponentOf, isMeant)->first;
}

void DataWriter::BakeNavMeshes() {
    // Looked at just once, before the loop: a surface that fails to bake doesn't keep the later
    // ones from being tried.
    if (!Problems.empty())
        return;
    for (std::size_t node = 0; node < m_Nodes.size(); ++node)
        for (std::size_t place = 0; place < m_Nodes[node].Components.size(); ++place)
            if (m_Nodes[node].Components[place].Class->IsA("NavMeshSurface"))
                BakeNavMesh(node, place);
}

void DataWriter::BakeNavMesh(std::size_t surface, std::size_t place) {
    Component& component = m_Nodes[surface].Components[place];
    // The baker's own value is passed as the default, so a setting that is missing or wrong leaves
    // it as it was.
    const auto setting = [&](const char* name, float& value) { value = Read(*component.Class, component.Fields, name, value); };
    NavMeshBaker baker;
    setting("Radius", baker.Radius);
    setting("Height", baker.Height);
    setting("StepHeight", baker.StepHeight);
    setting("MaxSlope", baker.MaxSlope);
    setting("CellSize", baker.CellSize);

    std::vector<ContentThing*> obstacles;
    for (std::size_t i = surface; i < m_Nodes[surface].End; ++i) {
        const Node& node = m_Nodes[i];
        const Matrix placement = PlacementOf(i);
        bool isOn = true;
        // `above` is an index plus one, like Parent, and becomes 0 after the root. Objects above
        // the surface count as well: if one of them is off, no collider here is ground.
        for (std::size_t above = i + 1; above; above = m_Nodes[above - 1].Parent)
            isOn = isOn && IsOn(*m_Nodes[above - 1].Thing);
        for (std::size_t part = 0; part < node.Components.size(); ++part) {
            const Component& one = node.Components[part];
            if (one.Class->IsA("NavMeshObstacle")) {
                // Obstacles are taken even when their object is off. One is added to the baker for
                // each entry in `obstacles`, so both must stay in the same order.
                baker.AddObstacle(
                    placement, Read(*one.Class, one.Fields, "Center", Vector3()), Read(*one.Class, one.Fields, "Size", Vector3::One));
                obstacles.push_back(const_cast<ContentThing*>(&ThingOf(i, part)));
            } else if (one.Class->IsA("Collider") && isOn && Read(*one.Class, one.Fields, "Enabled", true) &&
                       !Read(*one.Class, one.Fields, "IsTrigger", false)) {
                AddSolid(one, placement, baker);
            }
        }
    }

    // Set again after the loop, as AddSolid may have moved it to a collider. A failed bake is then
    // reported at the surface.
    m_Thing = &ThingOf(surface, place);
    try {
        const NavMeshBaker::Result baked = baker.Bake();
        ContentValue fields{.What = ContentValue::Kind::Table};
        fields.Fields = {
            {"Low", ValueOf(baked.Low)},
            {"High", ValueOf(baked.High)},
            {"CellSize", ValueOf(baked.CellSize)},
            {"CellHeight", ValueOf(baked.CellHeight)},
            {"Corners", ValueOf(baked.Corners)},
            {"Polygons", ValueOf(baked.Polygons)},
            {"Areas", ValueOf(baked.Areas)},
            {"Details", ValueOf(baked.Details)},
            {"DetailCorners", ValueOf(baked.DetailCorners)},
            {"DetailTriangles", ValueOf(baked.DetailTriangles)},
            {"Obstacles", ValueOf(obstacles)},
            {"Closes", ValueOf(baked.Closes)}};
        // The component keeps only a pointer to the field. The field itself lives in m_Made and
        // must stay at its address until the component is written.
        component.Fields.push_back({&m_Made.emplace_back("Baked", std::move(fields)), m_Thing});
    } catch (const std::runtime_error& error) {
        Report(error.what());
    }
}

// The defaults are those of the collider classes in engine/physics.
void DataWriter::AddSolid(const Component& collider, const Matrix& placement, NavMeshBaker& baker) {
    const auto read = [&](const char* name, auto otherwise) { return Read(*collider.Class, collider.Fields, name, otherwise); };
    const Vector3 center = read("Center", Vector3());
    if (collider.Class->IsA("BoxCollider"))
        return baker.AddBox(placement, center, read("Size", Vector3::One));
    if (collider.Class->IsA("SphereCollider"))
        return baker.AddRound(placement, center, read("Radius", 0.5f), 0);
    if (collider.Class->IsA("CapsuleCollider")) {
        const float radius = read("Radius", 0.5f);
        // AddRound takes half the length of the straight part. Height 2 and radius 0.5 give 2 / 2
        // - 0.5 = 0.5; a capsule lower than it is wide gives 0 and becomes a sphere.
        return baker.AddRound(placement, center, radius, std::max(read("Height", 2.0f) / 2 - radius, 0.0f));
    }

    const auto mesh = std::ranges::find_if(collider.Fields, [](const Given& one) { return one.Field->Name == "Mesh"; });
    if (mesh == collider.Fields.end())
        return;
    const ListedClass& type = *m_Classes.Find("Mesh");
    const ContentAsset* asset = nullptr;
    // The file being packed comes first, then the one where the mesh was named, which can differ.
    // The first hit counts, as in ReferenceTo.
    for (const std::string& file : {m_File, mesh->From->Place.File})
        asset = asset ? asset : m_Assets.Find(mesh->Field->Value.Text, type, file);
    if (!asset)
        return;  // reported when the field is written
    // A mesh that can't be read is remembered too, as nullopt. It isn't tried again, but each
    // collider with it is reported.
    const auto [known, isNew] = m_Meshes.try_emplace(asset);
    if (isNew)
        known->second = ReadMesh(*asset, type);
    if (!known->second) {
        m_Thing = mesh->From;
        return Report("ground can't be baked from " + asset->File + ", only from meshes that content describes");
    }
    for (const std::vector<int>& part : known->second->Triangles)
        baker.AddTriangles(placement, known->second->Corners, part);
}

std::optional<DataWriter::SolidMesh> DataWriter::ReadMesh(const ContentAsset& asset, const ListedClass& type) {
    ContentFile run;
    const ContentThing* const described = m_Assets.Describe(asset, run);
    if (!described)
        return {};
    // The ground depends on what was read for this mesh, so that is added to Baked.
    Baked.insert(run.Read.begin(), run.Read.end());
    std::vector<Given> fields;
    for (const ContentMember& field : described->Body.Fields)
        fields.push_back({&field, described});
    // Missing or wrong fields become empty lists, and the mesh then adds no ground.
    SolidMesh mesh{
        Read(type, fields, "Vertices", std::vector<Vector3>()), Read(type, fields, "Triangles", std::vector<std::vector<int>>())};
    const auto isCorner = [&](int corner) { return corner >= 0 && corner < static_cast<int>(mesh.Corners.size()); };
    // One index out of range drops the whole part, so that the baker gets no corner that doesn't
    // exist. With 4 corners, 0 to 3 are good.
    std::erase_if(mesh.Triangles, [&](const std::vector<int>& part) { return !std::ranges::all_of(part, isCorner); });
    return mesh;
}

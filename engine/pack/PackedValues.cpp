/*
 * Walks over packed values by their type letters without storing them, and hands the number of
 * each reference to m_Visit. OfAsset and OfTree know how their data begins, SkipFields goes
 * through the fields of a shape, and Skip takes one value, going back to SkipFields for records.
 * Each step must end exactly behind its value, as the next one starts there.
 */
#include "engine/pack/PackedValues.h"

#include "engine/math/Curve.h"

#include <vector>

void PackedValues::OfAsset(std::string_view data) const {
    PackReader in(data);
    SkipFields(in, in.Count(), 0);
}

void PackedValues::OfTree(std::string_view data) const {
    PackReader in(data);
    // The values of all components follow after the last object, in the order of these shapes. The
    // layout must stay the same as in StoredObjects::MakeTree.
    std::vector<std::uint32_t> shapes;
    for (std::uint32_t objects = in.CountOf(4); objects; --objects) {
        in.Text();
        const std::uint8_t flags = in.Byte();
        in.Count();
        if (flags & PackFormat::HasLayer)
            in.Byte();
        if (flags & PackFormat::HasTag)
            in.Text();
        for (std::uint32_t components = in.CountOf(1); components; --components)
            shapes.push_back(in.Count());
    }
    for (const std::uint32_t shape : shapes)
        SkipFields(in, shape, 0);
}

void PackedValues::SkipFields(PackReader& in, std::uint32_t shape, int depth) const {
    if (shape >= m_File.Shapes().size())
        PackReader::Damaged();
    for (const PackFile::Field& field : m_File.Shapes()[shape].Fields)
        Skip(in, field.Type, depth);
}

void PackedValues::Skip(PackReader& in, std::string_view letters, int depth) const {
    if (letters.empty() || depth > MaxDepth)
        PackReader::Damaged();
    if (const std::size_t size = PackFormat::PlainSize(letters[0])) {
        in.Bytes(size);
        return;
    }
    switch (letters[0]) {
    case 't': in.Text(); break;
    case 'k':
        // The two wrap modes, one byte each.
        in.Bytes(2);
        in.Bytes(in.CountOf(sizeof(CurveKey)) * sizeof(CurveKey));
        break;
    case '@': {
        const std::uint32_t reference = in.Count();
        if (m_Visit)
            m_Visit(reference);
        break;
    }
    case '{': SkipFields(in, in.Count(), depth + 1); break;
    case '[': {
        const std::string_view element = letters.substr(1);
        // Plain elements are skipped in one go: 10 of 4 bytes are 40 bytes. A list without an
        // element type gets 0, and fails in Skip at its first element.
        const std::size_t plainSize = element.empty() ? 0 : PackFormat::PlainSize(element[0]);
        std::uint32_t count = in.CountOf(plainSize ? plainSize : 1);
        if (plainSize)
            in.Bytes(count * plainSize);
        else
            for (; count; --count)
                Skip(in, element, depth + 1);
        break;
    }
    default: PackReader::Damaged();
    }
}

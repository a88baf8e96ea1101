#include "client/ui/text/HrefInfo.h"

#include "engine/base/Pattern.h"
#include "engine/base/Utf16.h"
#include "engine/ui/VertexBuffer.h"

#include <algorithm>

std::string HrefInfo::GetOutputText(std::string_view source, std::vector<HrefInfo>& links) {
    // The closing tag isn't part of the pattern: texts come from the server, and a pattern with it would search the whole rest of the
    // text for each tag that is never closed.
    static const Pattern start("<a href=([^>\\n\\s]+)>");
    constexpr std::string_view End = "</a>";

    links.clear();
    std::string shown;
    std::size_t at = 0;
    int units = 0;
    const auto show = [&](std::string_view part) {
        shown += part;
        units += static_cast<int>(Utf16::Length(part));
    };
    for (const Pattern::Match& tag : start.FindAll(source)) {
        const std::size_t tagStart = tag[0].Text.data() - source.data(), textStart = tagStart + tag[0].Text.size();
        if (tagStart < at)  // a tag inside the text of the link before
            continue;
        const std::size_t textEnd = source.find(End, textStart);
        if (textEnd == source.npos)
            break;
        show(source.substr(at, tagStart - at));
        HrefInfo& link = links.emplace_back();
        link.name = tag[1].Text;
        link.startIndex = 4 * units;
        show(source.substr(textStart, textEnd - textStart));
        link.endIndex = 4 * units - 1;
        at = textEnd + End.size();
    }
    shown += source.substr(at);
    return shown;
}

void HrefInfo::FindBoxes(const VertexBuffer& mesh, int first, int last) {
    boxes.clear();
    if (first >= mesh.VertexCount())
        return;
    Vector2 low(mesh.GetVertex(first).Position), high = low;
    for (int i = first; i < std::min(last, mesh.VertexCount()); ++i) {
        const Vector2 corner(mesh.GetVertex(i).Position);
        if (corner.x < low.x) {  // back to the left: the next line
            boxes.push_back(Rect::FromCorners(low, high));
            low = high = corner;
        }
        low = {low.x, std::min(low.y, corner.y)};
        high = {std::max(high.x, corner.x), std::max(high.y, corner.y)};
    }
    boxes.push_back(Rect::FromCorners(low, high));
}

// The box of a link that wraps may lie over the next link, too. The player means the link with the smallest box at this point.
std::optional<HrefInfo::Hit> HrefInfo::Find(const std::vector<HrefInfo>& links, Vector2 point) {
    std::optional<Hit> hit;
    const auto areaOf = [](const Rect& box) { return box.width * box.height; };
    for (const HrefInfo& link : links)
        for (const Rect& box : link.boxes)
            if (box.Contains(point) && (!hit || areaOf(box) < areaOf(hit->Box)))
                hit = Hit{link.name, box};
    return hit;
}

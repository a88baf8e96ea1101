#pragma once

#include "engine/math/Rect.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

class VertexBuffer;

// A link in a text, written as <a href=shop>Go there</a>. The name has neither blanks nor ">"; quotation marks belong to it.
// What is no such tag is text.
struct HrefInfo {
    // The first and last vertex of what can be clicked. The text that is shown has four for each 16-bit unit.
    int startIndex = 0, endIndex = 0;
    std::string name;
    std::vector<Rect> boxes;  // where it can be clicked, by its lines

    // The text as it is shown, without the tags. Fills the list anew.
    static std::string GetOutputText(std::string_view source, std::vector<HrefInfo>& links);
    // Once the text has its vertices. They need not be at the indices above, if some of the text is not drawn.
    void FindBoxes(const VertexBuffer& mesh, int first, int last);

    // What a tap there means. A copy: whoever hears of it may change the text.
    struct Hit {
        std::string Name;
        Rect Box;
    };
    static std::optional<Hit> Find(const std::vector<HrefInfo>& links, Vector2 point);
};

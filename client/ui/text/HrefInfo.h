#pragma once

#include "engine/math/Rect.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

class VertexBuffer;

// A link in a text, written as <a href=shop>Go there</a>. The name has neither blanks nor ">"; quotation marks belong to it. A tag of
// any other form is shown as text.
struct HrefInfo {
    // The first and last vertex of what can be clicked. The text that is shown has four vertices for each UTF-16 code unit.
    int startIndex = 0, endIndex = 0;
    std::string name;
    // Where the link can be clicked: a box for each of its lines. A line that doesn't begin further to the left than
    // the one before shares its box.
    std::vector<Rect> boxes;

    // Returns the text as it is shown, without the tags, and replaces all links in the list.
    static std::string GetOutputText(std::string_view source, std::vector<HrefInfo>& links);
    // Finds the boxes in the mesh of the text, where the link has the vertices `first` to `last`. These differ from startIndex and
    // endIndex if parts of the text aren't drawn.
    void FindBoxes(const VertexBuffer& mesh, int first, int last);

    // The link at a point. It is copied, since a listener may change the text.
    struct Hit {
        std::string Name;
        Rect Box;
    };
    static std::optional<Hit> Find(const std::vector<HrefInfo>& links, Vector2 point);
};

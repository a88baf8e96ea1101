#include "engine/ui/Image.h"
#include "engine/ui/VertexBuffer.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace {

// The highest number of tiles along an axis. Where more would fit, all tiles become larger: a mesh only has room for 16383 tiles.
constexpr int MaxTiles = 100;

// A part of one axis: where it lies, and what it shows of the picture.
struct Span {
    float From, To, UvFrom, UvTo;
    bool IsMiddle = false;
};

// The measures of a sprite along one axis.
struct Side {
    float LowBorder, HighBorder;         // in units
    float Tile;                          // length of the middle part, in units
    std::array<float, 4> Uv;             // outer edge, border, border, outer edge
};

// Divides one axis of an image. The sprite's borders keep their size, unless they don't fit; its middle part fills the rest,
// stretched or in tiles.
std::vector<Span> Divide(float from, float to, Side side, bool inTiles) {
    const float length = to - from, borders = side.LowBorder + side.HighBorder;
    if (borders > length && borders > 0) {
        side.LowBorder *= length / borders;
        side.HighBorder = length - side.LowBorder;
    }
    const float low = from + side.LowBorder, high = to - side.HighBorder;
    std::vector<Span> spans;
    if (side.LowBorder > 0)
        spans.push_back({from, low, side.Uv[0], side.Uv[1]});
    const float room = high - low;
    const float tile = inTiles && side.Tile > 0 ? std::max(side.Tile, room / MaxTiles) : room;
    for (int i = 0; i < MaxTiles && tile * static_cast<float>(i) < room; ++i) {
        const float start = low + tile * static_cast<float>(i), end = std::min(start + tile, high);
        spans.push_back({start, end, side.Uv[1], side.Uv[1] + (side.Uv[2] - side.Uv[1]) * (end - start) / tile, true});
    }
    if (side.HighBorder > 0)
        spans.push_back({high, to, side.Uv[2], side.Uv[3]});
    return spans;
}

void AddArea(VertexBuffer& mesh, const Rect& area, const Rect& uv, Color32 color) {
    const int first = mesh.AddVertex({area.x, area.y}, color, {uv.x, uv.y});
    mesh.AddVertex({area.x, area.Top()}, color, {uv.x, uv.Top()});
    mesh.AddVertex({area.Right(), area.Top()}, color, {uv.Right(), uv.Top()});
    mesh.AddVertex({area.Right(), area.y}, color, {uv.Right(), uv.y});
    mesh.AddTriangle(first, first + 1, first + 2);
    mesh.AddTriangle(first + 2, first + 3, first);
}

// Adds a slice of the picture, like that of a pie: clockwise from the middle of the upper edge, or counter-clockwise if `backwards`.
void AddSlice(VertexBuffer& mesh, const Rect& area, const Rect& uv, Color32 color, float amount, bool backwards) {
    const auto add = [&](float x, float y) {
        const Vector2 part{(backwards ? -x : x) * 0.5f + 0.5f, y * 0.5f + 0.5f};
        return mesh.AddVertex(area.Position() + Scale(area.Size(), part), color, uv.Position() + Scale(uv.Size(), part));
    };
    const int middle = add(0, 0);
    int last = add(0, 1);
    const auto goOnTo = [&](float turn) {
        const float angle = turn * 6.2831853f;
        const float x = std::sin(angle), y = std::cos(angle), far = std::max(std::fabs(x), std::fabs(y));
        const int next = add(x / far, y / far);
        mesh.AddTriangle(middle, last, next);
        last = next;
    };
    for (const float corner : {0.125f, 0.375f, 0.625f, 0.875f})
        if (corner < amount)
            goOnTo(corner);
    goOnTo(amount);
}

}  // namespace

void Image::FillMesh(VertexBuffer& mesh) {
    const Sprite* sprite = ShownSprite();
    if (!sprite)
        return m_AwaitsSprite ? mesh.Clear() : MaskableGraphic::FillMesh(mesh);
    mesh.Clear();
    switch (m_Type) {
    case ImageType::Sliced:
    case ImageType::Tiled: return FillFrame(mesh, *sprite);
    case ImageType::Filled: return FillPart(mesh, *sprite);
    case ImageType::Simple: break;
    }
    AddArea(mesh, DrawnRect(*sprite), sprite->OuterUv(), GetColor());
}

// The whole rectangle or, if PreservesAspect is set, the largest part of it with the sprite's proportions.
Rect Image::DrawnRect(const Sprite& sprite) const {
    Rect rect = PixelAdjustedRect();
    const Vector2 size = sprite.PixelRect().Size();
    if (!m_PreserveAspect || !(size.x > 0 && size.y > 0 && rect.width > 0 && rect.height > 0))
        return rect;
    const Vector2 pivot = GetRectTransform().Pivot();
    const float width = std::min(rect.width, rect.height * size.x / size.y);
    const float height = std::min(rect.height, rect.width * size.y / size.x);
    return {rect.x + (rect.width - width) * pivot.x, rect.y + (rect.height - height) * pivot.y, width, height};
}

void Image::FillFrame(VertexBuffer& mesh, const Sprite& sprite) const {
    const Rect rect = PixelAdjustedRect(), outer = sprite.OuterUv(), inner = sprite.InnerUv();
    const float perUnit = PixelsPerUnit();
    const Vector4 border = sprite.Border() / perUnit;
    const Vector2 size = sprite.PixelRect().Size() / perUnit;
    const bool inTiles = m_Type == ImageType::Tiled;
    const auto columns =
        Divide(rect.x, rect.Right(), {border.x, border.z, size.x - border.x - border.z, {outer.x, inner.x, inner.Right(), outer.Right()}},
               inTiles);
    const auto rows = Divide(
        rect.y, rect.Top(), {border.y, border.w, size.y - border.y - border.w, {outer.y, inner.y, inner.Top(), outer.Top()}}, inTiles);
    for (const Span& row : rows)
        for (const Span& column : columns)
            if (m_FillCenter || !row.IsMiddle || !column.IsMiddle)
                AddArea(mesh, Rect::FromCorners({column.From, row.From}, {column.To, row.To}),
                        Rect::FromCorners({column.UvFrom, row.UvFrom}, {column.UvTo, row.UvTo}), GetColor());
}

void Image::FillPart(VertexBuffer& mesh, const Sprite& sprite) const {
    Rect area = DrawnRect(sprite), uv = sprite.OuterUv();
    if (m_FillAmount <= 0)
        return;
    if (m_FillMethod == ImageFill::Radial && m_FillAmount < 1)
        return AddSlice(mesh, area, uv, GetColor(), m_FillAmount, m_FillBackwards);
    for (Rect* rect : {&area, &uv}) {
        float& start = m_FillMethod == ImageFill::Vertical ? rect->y : rect->x;
        float& length = m_FillMethod == ImageFill::Vertical ? rect->height : rect->width;
        if (m_FillBackwards)
            start += length * (1 - m_FillAmount);
        length *= m_FillAmount;
    }
    AddArea(mesh, area, uv, GetColor());
}

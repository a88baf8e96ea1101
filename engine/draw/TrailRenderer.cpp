#include "engine/draw/TrailRenderer.h"

#include "engine/draw/Brush.h"
#include "engine/draw/Camera.h"
#include "engine/draw/EffectLook.h"
#include "engine/frame/Clock.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

#include <algorithm>

// Keeps the vertex indices within 16 bits (two vertices per point), with a wide margin.
constexpr std::size_t MostPoints = 4000;

void TrailRenderer::OnDisabled() {
    Renderer::OnDisabled();
    Clear();
}

void TrailRenderer::OnLateFrame() {
    // A time of 0 is over at once.
    const float spent = m_Time > 0 ? Clock::DeltaTime() / m_Time : 1;
    for (Point& point : m_Way)
        point.Spent += spent;
    // The latest point that is over stays: the ribbon ends somewhere between that one and the next.
    while (m_Way.size() > 1 && m_Way[1].Spent >= 1)
        m_Way.pop_front();

    const Vector3 position = GetTransform().Position();
    if (m_Way.empty() || !(Distance(m_Way.back().Position, position) < m_MinDistance))
        m_Way.push_back({position, 0});
    if (m_Way.size() > MostPoints)
        m_Way.pop_front();
}

std::vector<Vector3> TrailRenderer::Points() const {
    std::vector<Vector3> points;
    for (const Point& point : m_Way)
        points.push_back(point.Position);
    if (m_Way.size() > 1 && m_Way[0].Spent > 1)
        points[0] = Lerp(points[0], points[1], (m_Way[0].Spent - 1) / (m_Way[0].Spent - m_Way[1].Spent));
    // The object may have moved on since the newest point was added: the ribbon goes up to the object itself.
    if (!points.empty() && m_Way.back().Spent < 1)
        points.push_back(GetTransform().Position());
    return points;
}

Bounds TrailRenderer::WorldBounds() const {
    Bounds bounds{GetTransform().Position(), {}};
    for (const Point& point : m_Way)
        bounds.Include(point.Position);
    bounds.Extents += Vector3::One * (std::max(m_Width.x, m_Width.y) * EffectLook::SizeOn(GetTransform()));
    return bounds;
}

void TrailRenderer::Draw(Brush& brush) {
    const std::vector<Vector3> points = Points();
    if (points.size() < 2)
        return;
    const Camera& camera = brush.GetCamera();
    const Vector3 eye = camera.GetTransform().Position(), forward = camera.GetTransform().Forward();
    const float scale = EffectLook::SizeOn(GetTransform());
    const std::size_t last = points.size() - 1;

    std::vector<Vertex> vertices;
    std::vector<std::uint16_t> triangles;
    Vector3 side;
    for (std::size_t i = 0; i <= last; ++i) {
        const Vector3 along = points[std::min(i + 1, last)] - points[i ? i - 1 : 0];
        const Vector3 sight = camera.IsOrthographic() ? forward : points[i] - eye;
        // Where the ribbon leads straight towards the camera, or has no length, it keeps the side of the point before.
        if (const Vector3 across = Cross(along, sight).Normalized(); across.SquaredLength() > 0)
            side = across;
        const float part = 1 - static_cast<float>(i) / static_cast<float>(last);
        const float half = Math::Lerp(m_Width.x, m_Width.y, part) * scale / 2;
        for (const float edge : {0.0f, 1.0f}) {
            Vertex& corner = vertices.emplace_back();
            corner.Position = points[i] + side * ((edge * 2 - 1) * half);
            corner.Color = EffectLook::At(m_Colors, part);
            corner.Uv[0] = {part, edge};
        }
        if (i < last)
            for (const std::size_t corner : {0, 1, 3, 3, 2, 0})
                triangles.push_back(static_cast<std::uint16_t>(i * 2 + corner));
    }
    brush.DrawTriangles(vertices, triangles);
}

const Class<TrailRenderer> TrailRenderer::s_Class("TrailRenderer", [](Builder<TrailRenderer>& c) {
    c.Base<Renderer>();
    c.LateOrder(1000);  // after everything that moves the object
    c.Field("Time", &TrailRenderer::m_Time, &TrailRenderer::SetTime);
    c.Saved("MinDistance", &TrailRenderer::m_MinDistance);
    c.Saved("Width", &TrailRenderer::m_Width);
    c.Saved("Colors", &TrailRenderer::m_Colors);
    c.Function("Clear", &TrailRenderer::Clear);
});

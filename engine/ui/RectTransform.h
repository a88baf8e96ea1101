#pragma once

#include "engine/math/Bounds.h"
#include "engine/math/Rect.h"
#include "engine/math/Vector.h"
#include "engine/object/Transform.h"

#include <array>
#include <optional>
#include <vector>

class Camera;
class Canvas;
class CanvasGroup;
class Graphic;
class LayoutGroup;
class RectMask;

enum class RectAxis : int { Horizontal = 0, Vertical = 1 };
enum class RectEdge : int { Left = 0, Right = 1, Top = 2, Bottom = 3 };

constexpr float Along(RectAxis axis, const Vector2& vector) { return axis == RectAxis::Horizontal ? vector.x : vector.y; }
constexpr float& Along(RectAxis axis, Vector2& vector) { return axis == RectAxis::Horizontal ? vector.x : vector.y; }

// For components, as a second base: told when the rectangle of their object gets another size or pivot. A component registers
// itself with RectTransform::AddListener, and has to call RemoveListener before it is destroyed.
class RectListener {
public:
    virtual void OnRectChanged() = 0;

protected:
    virtual ~RectListener() = default;
};

// A place in the user interface: a rectangle that is anchored to the one of its parent.
//
// The anchors are points of the parent's rectangle, in parts of its size: {0, 0} is the lower left corner, {1, 1} the upper
// right one. Anchors that meet make a rectangle of a fixed size; anchors that lie apart stretch it with the parent. What is
// stored are anchors, pivot, anchored position and size delta: writing one leaves the others alone, and the rectangle and the
// local position follow from them.
class RectTransform : public Transform {
public:
    // Returns null for null and for a plain Transform.
    static RectTransform* Of(Transform* transform);
    static const RectTransform* Of(const Transform* transform) { return Of(const_cast<Transform*>(transform)); }
    // Returns the object's RectTransform. A plain Transform is replaced by one of 100 x 100 in the same place, with the same
    // children. Each Ref to the old one then leads to the new one, but C++ pointers and references become invalid.
    static RectTransform& OfOrMake(SceneObject& object);

    Vector2 AnchorMin() const { return m_AnchorMin; }  // the lower left anchor
    Vector2 AnchorMax() const { return m_AnchorMax; }  // the upper right anchor
    // The point about which the rectangle turns, in parts of its size: {0, 0} is the lower left corner, {1, 1} the upper right one.
    Vector2 Pivot() const { return m_Pivot; }
    // From the anchors to the pivot.
    Vector2 AnchoredPosition() const noexcept { return {m_AnchoredPosition.x, m_AnchoredPosition.y}; }
    const Vector3& AnchoredPosition3D() const noexcept { return m_AnchoredPosition; }  // AnchoredPosition and the local z
    Vector2 SizeDelta() const { return m_SizeDelta; }                                  // the size beyond what the anchors span
    void SetAnchorMin(Vector2 anchor);
    void SetAnchorMax(Vector2 anchor);
    void SetAnchors(Vector2 min, Vector2 max);
    void SetPivot(Vector2 pivot);
    void SetAnchoredPosition(Vector2 position);
    void SetAnchoredPosition3D(const Vector3& position);
    void SetSizeDelta(Vector2 size);

    // OffsetMin leads from AnchorMin to the lower left corner, OffsetMax from AnchorMax to the upper right one. Setting one leaves the
    // other corner where it is.
    Vector2 OffsetMin() const;
    // From AnchorMax to the upper right corner. Setting it leaves the lower left corner where it is.
    Vector2 OffsetMax() const;
    void SetOffsetMin(Vector2 offset);
    void SetOffsetMax(Vector2 offset);

    // The rectangle in its own space, in which the pivot is at 0.
    const Rect& GetRect() const noexcept { return m_Rect; }
    Vector2 Size() const { return m_Rect.Size(); }
    // Sets the width or height, whatever the anchors are.
    void SetSize(RectAxis axis, float size);
    // Sets the size along an axis and the distance from an edge of the parent, to which both anchors of the axis move.
    void SetInsetAndSizeFromEdge(RectEdge edge, float inset, float size);

    // Bottom left, top left, top right, bottom right.
    std::array<Vector3, 4> LocalCorners() const;
    std::array<Vector3, 4> WorldCorners() const;  // bottom left, top left, top right, bottom right
    // The box around all rectangles of a tree, in the space of another node. Leaves out inactive objects, except for
    // the tree's top. Without any rectangle, an empty box at 0.
    static Bounds BoundsIn(const Transform& space, const Transform& tree);

    // Where the line of sight through a screen point meets the plane of the rectangle; nothing when they don't meet. Without
    // a camera, world units are screen pixels.
    std::optional<Vector2> ScreenToLocalPoint(Vector2 screenPoint, const Camera* camera) const;
    // Whether the line of sight through a screen point meets the plane of the rectangle, and where, in world space. Takes the
    // camera that shows the canvas, or nothing for an overlay.
    std::optional<Vector3> ScreenToWorldPoint(Vector2 screenPoint, const Camera* camera) const;
    // Takes the camera that shows the canvas, or nothing for an overlay.
    bool ContainsScreenPoint(Vector2 screenPoint, const Camera* camera) const;
    static Vector2 WorldToScreenPoint(const Vector3& point, const Camera* camera);

    void AddListener(RectListener& listener) { m_Listeners.push_back(&listener); }
    void RemoveListener(RectListener& listener) { std::erase(m_Listeners, &listener); }

protected:
    void OnPlacementChanged() override;
    void OnMovedInTree() override;
    void OnCameOrWent() override;
    void OnReplaced() override;

private:
    friend class Canvas;
    friend class CanvasGroup;
    friend class CanvasTree;
    friend class Graphic;
    friend class LayoutGroup;
    friend class RectMask;

    static const Class<RectTransform> s_Class;

    // The line of sight through a screen point. Without a camera, it also goes to what lies in front of the screen.
    struct Sight {
        Ray Line;
        bool GoesBothWays;
    };
    static Sight SightThrough(Vector2 screenPoint, const Camera* camera);
    std::optional<Vector2> Hit(const Sight& sight) const;

    Rect ParentRect() const;
    Vector3 AnchorPoint(const Rect& parent) const;  // where the pivot is when the anchored position is 0
    void UpdateRect();
    void UpdateChildren();

    Vector2 m_AnchorMin{0.5f, 0.5f}, m_AnchorMax{0.5f, 0.5f}, m_Pivot{0.5f, 0.5f};
    Vector3 m_AnchoredPosition;
    Vector2 m_SizeDelta{100, 100};

    Rect m_Rect{-50, -50, 100, 100};
    Vector3 m_DerivedPosition;  // the local position that follows from the values above
    std::vector<RectListener*> m_Listeners;

    // The user-interface components on this object: the canvas from its OnCreated on, the others while they are enabled.
    Canvas* m_Canvas = nullptr;
    CanvasGroup* m_Group = nullptr;
    RectMask* m_Mask = nullptr;
    LayoutGroup* m_Layout = nullptr;
    Graphic* m_Graphic = nullptr;  // the first one; its m_NextOnObject leads to the others
    bool m_IsMoved = false;        // CanvasTree has noted a move or another change, and not applied it yet
    Vector3 m_KnownPosition;       // the placement when CanvasTree::NoteMoved was last called
    Quaternion m_KnownRotation;
    Vector3 m_KnownScale{1, 1, 1};
};

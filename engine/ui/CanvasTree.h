#pragma once

#include "engine/draw/DrawList.h"
#include "engine/math/Matrix.h"
#include "engine/math/Rect.h"
#include "engine/object/Ref.h"

#include <memory>
#include <optional>
#include <vector>

class Camera;
class Canvas;
class Graphic;
class RectTransform;
class SceneObject;

// Everything that a canvas with a place of its own in the drawing order shows, lowest first: the elements below it,
// with those of nested canvases that have no such place. After a change, only walks the part of the scene's tree that
// is concerned. Internal to this folder.
class CanvasTree {
public:
    explicit CanvasTree(Canvas& canvas);
    ~CanvasTree();
    CanvasTree(const CanvasTree&) = delete;
    CanvasTree& operator=(const CanvasTree&) = delete;

    // Called for each change by setters and hooks. Cheap: UpdateAll does the work for all changes at once.
    static void NoteMoved(RectTransform& rect);         // its placement was set, maybe to the same one
    static void NoteRulesChange(RectTransform& rect);   // how elements on it or below it are drawn: opacity, clip area ...
    static void NoteTreeChange(RectTransform& rect);    // its place in the scene's tree
    static void NoteOrder(const SceneObject& object);   // elements have come or gone on this object or below it
    static void NoteSwitched(const Canvas& canvas);     // it was enabled, disabled or destroyed
    void Drop(Graphic& graphic);                        // it was disabled, and may be destroyed soon

    // Applies all changes that were noted.
    static void UpdateAll();
    // The part of UpdateAll that hit tests need: updates which elements there are, and what holds for them.
    static void Settle();

    // Returns the tree of the nearest canvas, on the object or above it, that has a tree; null when none of them has one.
    // Disabled and inactive canvases have none.
    static CanvasTree* Above(const SceneObject& object);
    // Of two trees with the same sorting layer, order and distance: whether this one lies on top.
    bool IsDrawnAfter(const CanvasTree& other) const;
    float DistanceFrom(const Camera* camera) const;  // 0 without a camera, as for overlays

    struct Element {
        Graphic* Shown;  // null: it was disabled, or went to another tree
        const Canvas* On;
    };
    // Lowest first. A caller that keeps the list can go through it while elements come and go.
    std::shared_ptr<const std::vector<Element>> Elements() const { return m_Elements; }

private:
    // What a node gets from the canvases and groups on it and above it, and from the masks above it.
    struct Rules {
        const Canvas* On = nullptr;        // the nearest canvas; null outside of any
        Matrix ToRoot;                     // from the node's space to that of the root canvas
        const Matrix* ToPixels = nullptr;  // from the root canvas to the screen, for overlays
        float Alpha = 1;
        bool LetsPointerThrough = false;
        std::optional<Rect> Clip;          // in the space of the root canvas
    };

    static CanvasTree* Below(const SceneObject& object);
    static void NoteBelow(const SceneObject& object);
    static bool Enter(const SceneObject& object, Rules& rules);
    static void EnterChildren(const SceneObject& object, Rules& rules);
    static std::optional<Rules> RulesAbove(const SceneObject& object);
    static bool Visit(SceneObject& object, Rules rules, CanvasTree* gathering);
    static void Refresh(SceneObject& object);
    static void Apply(Graphic& graphic, const Rules& rules);
    static void UpdateOrder();
    static void OrderEquals();
    void AddWithNested(std::vector<CanvasTree*>& lowestFirst);
    void SetOuter(CanvasTree* outer);
    static void RefreshMoved();
    void Gather();
    void ShowPieces();
    void UpdateList();
    Vector3 MiddleOfList() const;

    Canvas& m_Canvas;
    std::shared_ptr<std::vector<Element>> m_Elements = std::make_shared<std::vector<Element>>();
    CanvasTree* m_Outer = nullptr;                      // the next tree further up; null for a root, or below a disabled canvas
    std::vector<CanvasTree*> m_Nested;                  // trees with this one as m_Outer, in the scene tree's order
    std::vector<Ref<SceneObject>> m_PlainNodes;         // objects above elements, without a RectTransform: nothing tells when they move
    std::vector<std::unique_ptr<DrawPiece>> m_Retired;  // the pieces of dropped elements, to which m_List still refers
    DrawList m_List;
    bool m_OrderIsStale = true;
    bool m_PiecesAreStale = true;
};

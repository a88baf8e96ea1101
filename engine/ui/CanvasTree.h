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

// What one canvas with a place of its own in the drawing order shows: the elements below it, with those of canvases that
// draw in place, lowest first. Walks the scene's tree only where something changed. Internal to this folder.
class CanvasTree {
public:
    explicit CanvasTree(Canvas& canvas);
    ~CanvasTree();
    CanvasTree(const CanvasTree&) = delete;
    CanvasTree& operator=(const CanvasTree&) = delete;

    // What setters, hooks and the scene's tree changed. Cheap: the work is done once, by UpdateAll.
    static void NoteMoved(RectTransform& rect);         // its placement was set, maybe to what it was
    static void NoteRulesChange(RectTransform& rect);   // what holds for all below it: opacity, masks, the kind of canvas
    static void NoteTreeChange(RectTransform& rect);    // its place in the scene's tree
    static void NoteOrder(const SceneObject& object);   // there is something more or less to draw on this object
    static void NoteSwitched(const Canvas& canvas);     // it went on or off, with all there is on it
    void Drop(Graphic& graphic);                        // no longer drawn, and maybe gone soon

    // Looks after everything noted.
    static void UpdateAll();
    // Only which elements there are, and what holds for them.
    static void Settle();

    // The tree that draws what is on an object.
    static CanvasTree* Above(const SceneObject& object);
    // Of two at the same place in the order and equally far.
    bool IsDrawnAfter(const CanvasTree& other) const;
    float DistanceFrom(const Camera* camera) const;  // 0 for overlays, which have none

    struct Element {
        Graphic* Shown;  // none: dropped
        const Canvas* On;
    };
    // Lowest first. Who holds the list can walk it whatever happens meanwhile.
    std::shared_ptr<const std::vector<Element>> Elements() const { return m_Elements; }

private:
    // What holds at a node.
    struct Rules {
        const Canvas* On = nullptr;        // the nearest one; none outside of any
        Matrix ToRoot;                     // from the node's space to that of the root canvas
        const Matrix* ToPixels = nullptr;  // from there to the screen, for overlays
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
    CanvasTree* m_Outer = nullptr;                      // that of the canvas above it, and back:
    std::vector<CanvasTree*> m_Nested;                  // lowest first
    std::vector<Ref<SceneObject>> m_PlainNodes;         // no rectangles, but above elements: they move without a word
    std::vector<std::unique_ptr<DrawPiece>> m_Retired;  // of dropped elements, until the list has let go of them
    DrawList m_List;
    bool m_OrderIsStale = true;
    bool m_PiecesAreStale = true;
};

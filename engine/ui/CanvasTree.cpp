#include "engine/ui/CanvasTree.h"

#include "engine/draw/Camera.h"
#include "engine/math/Areas.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Scenes.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/RectMask.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace {

std::vector<CanvasTree*> s_Trees;  // in the order of the scene's tree: outer canvases before nested ones
std::vector<Ref<RectTransform>> s_Moved;
bool s_RootsMayHaveMoved = false;

RectTransform* RectOf(const SceneObject& object) { return RectTransform::Of(&object.GetTransform()); }

// The box around a rectangle that a matrix has moved.
Rect Moved(const Rect& rect, const Matrix& matrix) {
    const Bounds box = Bounds::FromCorners(rect.Position(), {rect.Right(), rect.Top()}).Transformed(matrix);
    return Rect::FromCorners(static_cast<Vector2>(box.Min()), static_cast<Vector2>(box.Max()));
}

// From the scene down to an object: the place among its siblings at each step.
std::vector<int> WayTo(const SceneObject& object) {
    std::vector<int> way;
    for (const SceneObject* node = &object; node; node = node->Parent())
        way.push_back(node->SiblingIndex());
    const auto isItsScene = [scene = object.GetScene()](const auto& one) { return one.get() == scene; };
    const auto& scenes = Scenes::Loaded();
    // -1: objects that are kept across scene loads come before those of all scenes.
    way.push_back(object.GetScene() ? static_cast<int>(std::ranges::find_if(scenes, isItsScene) - scenes.begin()) : -1);
    std::ranges::reverse(way);
    return way;
}

// Moves an element by less than a pixel, so that this point of it lies on the corner of a pixel. Leaves out elements on world
// canvases and those that are rotated or scaled: they can't be sharp anyway.
Matrix OnWholePixels(Matrix toRoot, Vector2 point, const Canvas& root) {
    if (root.Mode() == CanvasMode::World || toRoot(0, 0) != 1 || toRoot(1, 1) != 1 || toRoot(0, 1) != 0 || toRoot(1, 0) != 0)
        return toRoot;
    const Vector2 half = root.GetRectTransform().Size() / 2;
    const float scale = root.ScaleFactor();
    const Vector3 onCanvas = toRoot.Point(point);
    const auto missing = [scale](float units) {
        const float pixels = units * scale;
        return (std::floor(pixels + 0.501f) - pixels) / scale;  // a bit more than 0.5: rounds up all halves, in spite of rounding errors
    };
    toRoot(0, 3) += missing(onCanvas.x + half.x);
    toRoot(1, 3) += missing(onCanvas.y + half.y);
    return toRoot;
}

}  // namespace

CanvasTree::CanvasTree(Canvas& canvas) : m_Canvas(canvas) { s_Trees.push_back(this); }

CanvasTree::~CanvasTree() {
    std::erase(s_Trees, this);
    SetOuter(nullptr);
    for (CanvasTree* nested : m_Nested)
        nested->m_Outer = nullptr;
    for (const Element& element : *m_Elements)
        if (element.Shown)
            element.Shown->m_Tree = nullptr;
}

// Noting

void CanvasTree::NoteMoved(RectTransform& rect) {
    const Vector3& position = rect.LocalPosition();
    const Quaternion& rotation = rect.LocalRotation();
    const Vector3& scale = rect.LocalScale();
    const Quaternion& known = rect.m_KnownRotation;
    if (Exactly(position, rect.m_KnownPosition) && Exactly(scale, rect.m_KnownScale) && rotation.x == known.x && rotation.y == known.y &&
        rotation.z == known.z && rotation.w == known.w)
        return;
    rect.m_KnownPosition = position;
    rect.m_KnownRotation = rotation;
    rect.m_KnownScale = scale;
    // Elements are placed relative to their root canvas, so they don't depend on its own placement, except in overlays.
    if (!rect.m_Canvas || !rect.m_Canvas->IsRoot() || rect.m_Canvas->ModeInForce() == CanvasMode::Overlay)
        NoteRulesChange(rect);
}

void CanvasTree::NoteRulesChange(RectTransform& rect) {
    // Inactive objects are updated when they become active.
    if (rect.m_IsMoved || !rect.HasSceneObject() || !rect.GetSceneObject().IsActiveInHierarchy())
        return;
    rect.m_IsMoved = true;
    s_Moved.emplace_back(&rect);
}

void CanvasTree::NoteTreeChange(RectTransform& rect) {
    s_RootsMayHaveMoved = true;
    const SceneObject& object = rect.GetSceneObject();
    if (CanvasTree* before = Below(object))
        before->m_OrderIsStale = true;
    if (object.Parent())
        NoteOrder(*object.Parent());
    NoteBelow(object);
    NoteRulesChange(rect);
}

void CanvasTree::NoteOrder(const SceneObject& object) {
    if (CanvasTree* tree = Above(object))
        tree->m_OrderIsStale = true;
}

void CanvasTree::NoteSwitched(const Canvas& canvas) {
    NoteOrder(canvas.GetSceneObject());
    NoteBelow(canvas.GetSceneObject());
}

// Marks all trees on an object and below it: what is above a canvas decides whether anything on it is drawn.
void CanvasTree::NoteBelow(const SceneObject& object) {
    for (CanvasTree* tree : s_Trees)
        for (const SceneObject* node = &tree->m_Canvas.GetSceneObject(); node && !tree->m_OrderIsStale; node = node->Parent())
            tree->m_OrderIsStale = node == &object;
}

void CanvasTree::Drop(Graphic& graphic) {
    (*m_Elements)[graphic.m_PlaceInTree].Shown = nullptr;
    graphic.m_Tree = nullptr;
    graphic.m_Piece->SetVisible(false);
    m_Retired.push_back(std::move(graphic.m_Piece));
    m_OrderIsStale = true;
}

float CanvasTree::DistanceFrom(const Camera* camera) const { return camera ? m_List.DistanceFrom(camera->View()) : 0; }

bool CanvasTree::IsDrawnAfter(const CanvasTree& other) const {
    return std::ranges::find(s_Trees, this) > std::ranges::find(s_Trees, &other);
}

CanvasTree* CanvasTree::Above(const SceneObject& object) {
    for (const SceneObject* node = &object; node; node = node->Parent())
        if (const RectTransform* rect = RectOf(*node); rect && rect->m_Canvas && rect->m_Canvas->m_Tree)
            return rect->m_Canvas->m_Tree.get();
    return nullptr;
}

// Returns the tree to which the elements on an object and below it have belonged so far; for a canvas that has a tree, the
// tree around that one. Null if there is none.
CanvasTree* CanvasTree::Below(const SceneObject& object) {
    if (const RectTransform* rect = RectOf(object)) {
        if (rect->m_Canvas && rect->m_Canvas->m_Tree)
            return rect->m_Canvas->m_Tree->m_Outer;
        if (rect->m_Graphic && rect->m_Graphic->m_Tree)
            return rect->m_Graphic->m_Tree;
    }
    for (int i = 0; i < object.ChildCount(); ++i)
        if (CanvasTree* tree = Below(*object.Child(i)))
            return tree;
    return nullptr;
}

// Walking

// Turns the rules that hold above an object into those that hold on it. Returns false on a disabled canvas: nothing on it or below
// it is drawn.
bool CanvasTree::Enter(const SceneObject& object, Rules& rules) {
    const Transform& transform = object.GetTransform();
    const RectTransform* rect = RectTransform::Of(&transform);
    const Canvas* canvas = rect ? rect->m_Canvas : nullptr;
    if (canvas) {
        if (!canvas->IsActiveAndEnabled())
            return false;
        if (!rules.On && canvas->ModeInForce() == CanvasMode::Overlay)
            rules.ToPixels = &rect->LocalToWorld();
    }
    if (rules.On)
        rules.ToRoot = rules.ToRoot * Matrix::Placement(transform.LocalPosition(), transform.LocalRotation(), transform.LocalScale());
    if (canvas)
        rules.On = canvas;
    if (rules.On && rect && rect->m_Group) {
        rules.Alpha *= rect->m_Group->Alpha();
        rules.LetsPointerThrough |= !rect->m_Group->BlocksRaycasts();
    }
    return true;
}

void CanvasTree::EnterChildren(const SceneObject& object, Rules& rules) {
    const RectTransform* rect = RectOf(object);
    if (!rules.On || !rect || !rect->m_Mask)
        return;
    const Rect area = Moved(rect->GetRect(), rules.ToRoot);
    rules.Clip = rules.Clip ? Intersection(*rules.Clip, area) : area;
}

std::optional<CanvasTree::Rules> CanvasTree::RulesAbove(const SceneObject& object) {
    const SceneObject* const parent = object.Parent();
    if (!parent)
        return Rules{};
    std::optional<Rules> rules = RulesAbove(*parent);
    if (!rules || !Enter(*parent, *rules))
        return {};
    EnterChildren(*parent, *rules);
    return rules;
}

// Applies the rules to all elements on an object and below it. If `gathering` isn't null, also adds them to that tree, but leaves
// out other canvases that have a tree: these trees become nested ones of `gathering`. Returns whether there may be anything to draw.
bool CanvasTree::Visit(SceneObject& object, Rules rules, CanvasTree* gathering) {
    if (!Enter(object, rules))
        return false;
    RectTransform* const rect = RectOf(object);
    if (gathering && rect && rect->m_Canvas && rect->m_Canvas->m_Tree && rect->m_Canvas->m_Tree.get() != gathering) {
        rect->m_Canvas->m_Tree->SetOuter(gathering);
        return true;
    }
    bool hasAny = false;
    if (rect && rules.On)
        for (Graphic* graphic = rect->m_Graphic; graphic; graphic = graphic->m_NextOnObject) {
            hasAny = true;
            if (gathering) {
                if (graphic->m_Tree && graphic->m_Tree != gathering) {
                    (*graphic->m_Tree->m_Elements)[graphic->m_PlaceInTree].Shown = nullptr;
                    graphic->m_Tree->m_PiecesAreStale = true;
                }
                graphic->m_Tree = gathering;
                graphic->m_PlaceInTree = gathering->m_Elements->size();
                gathering->m_Elements->push_back({graphic, rules.On});
            }
            Apply(*graphic, rules);
        }
    EnterChildren(object, rules);
    const std::size_t plainNodes = gathering ? gathering->m_PlainNodes.size() : 0;
    for (int i = 0; i < object.ChildCount(); ++i)
        if (SceneObject& child = *object.Child(i); child.IsActive())
            hasAny |= Visit(child, rules, gathering);
    if (gathering && hasAny && !rect) {
        gathering->m_PlainNodes.resize(plainNodes);  // refreshing this object includes the plain ones below it
        gathering->m_PlainNodes.emplace_back(&object);
    }
    return hasAny;
}

void CanvasTree::Refresh(SceneObject& object) {
    if (const auto rules = RulesAbove(object))
        Visit(object, *rules, nullptr);
}

void CanvasTree::Apply(Graphic& graphic, const Rules& rules) {
    DrawPiece& piece = *graphic.m_Piece;
    const Matrix toRoot = graphic.m_PixelPoint ? OnWholePixels(rules.ToRoot, *graphic.m_PixelPoint, *rules.On->Root()) : rules.ToRoot;
    piece.SetPlacement(rules.ToPixels ? *rules.ToPixels * toRoot : toRoot);
    const Color& tint = graphic.m_Tint;
    piece.SetTint({tint.r, tint.g, tint.b, tint.a * rules.Alpha});
    graphic.m_LetsPointerThrough = rules.LetsPointerThrough;

    const std::optional<Rect> clip = graphic.m_TakesClip ? rules.Clip : std::nullopt;
    if (clip != graphic.m_ClipOfMasks)
        graphic.m_ClipOfMasks = graphic.m_Clip = clip;
    std::optional<Rect> inList = graphic.m_Clip;
    if (inList && rules.ToPixels)
        inList = Moved(*inList, *rules.ToPixels);
    if (inList != graphic.m_ClipInList) {
        graphic.m_ClipInList = inList;
        graphic.UpdateLook();
    }
}

// Bringing up to date

void CanvasTree::Settle() {
    UpdateOrder();
    RefreshMoved();
}

void CanvasTree::UpdateAll() {
    Settle();
    for (CanvasTree* tree : s_Trees) {
        for (const Ref<SceneObject>& node : tree->m_PlainNodes)
            if (node && node->IsActiveInHierarchy())
                Refresh(*node);
        tree->UpdateList();
    }
}

void CanvasTree::UpdateOrder() {
    bool hasChanged = std::exchange(s_RootsMayHaveMoved, false);
    for (CanvasTree* tree : s_Trees)
        if (tree->m_OrderIsStale) {
            tree->Gather();
            hasChanged = true;
        }
    if (hasChanged)
        OrderEquals();
    // An element may have gone from one list to another: all changed lists let go of their pieces before any takes new ones.
    for (CanvasTree* tree : s_Trees)
        if (tree->m_PiecesAreStale)
            tree->m_List.SetPieces({});
    for (CanvasTree* tree : s_Trees)
        if (tree->m_PiecesAreStale)
            tree->ShowPieces();
}

// Sorts canvases by their place in the scene's tree, later ones on top. That only counts where sorting layer, order and distance from
// the camera are equal.
void CanvasTree::OrderEquals() {
    std::vector<std::pair<std::vector<int>, CanvasTree*>> roots;
    for (CanvasTree* tree : s_Trees)
        if (!tree->m_Outer)  // a root, or below a disabled canvas
            roots.emplace_back(WayTo(tree->m_Canvas.GetSceneObject()), tree);
    std::ranges::sort(roots);
    std::vector<CanvasTree*> ordered;
    for (const auto& [way, tree] : roots)
        tree->AddWithNested(ordered);
    if (ordered == s_Trees)
        return;
    s_Trees = std::move(ordered);
    std::vector<DrawList*> lists;
    for (CanvasTree* tree : s_Trees)
        lists.push_back(&tree->m_List);
    DrawList::SetOrderOfEquals(lists);
}

void CanvasTree::SetOuter(CanvasTree* outer) {
    if (m_Outer)
        std::erase(m_Outer->m_Nested, this);
    m_Outer = outer;
    if (outer)
        outer->m_Nested.push_back(this);
}

void CanvasTree::AddWithNested(std::vector<CanvasTree*>& lowestFirst) {
    lowestFirst.push_back(this);
    for (CanvasTree* nested : m_Nested)
        nested->AddWithNested(lowestFirst);
}

void CanvasTree::Gather() {
    m_OrderIsStale = false;
    m_PiecesAreStale = true;
    for (const Element& element : *m_Elements)
        if (element.Shown)
            element.Shown->m_Tree = nullptr;
    m_Elements = std::make_shared<std::vector<Element>>();
    for (CanvasTree* nested : std::exchange(m_Nested, {}))
        nested->m_Outer = nullptr;
    m_PlainNodes.clear();
    SceneObject& object = m_Canvas.GetSceneObject();
    if (const auto rules = RulesAbove(object))
        Visit(object, *rules, this);
}

void CanvasTree::ShowPieces() {
    m_PiecesAreStale = false;
    std::vector<DrawPiece*> pieces;
    pieces.reserve(m_Elements->size());
    for (const Element& element : *m_Elements)
        if (element.Shown)
            pieces.push_back(element.Shown->m_Piece.get());
    m_List.SetPieces(std::move(pieces));
    m_Retired.clear();
}

// Skips objects below another one that has moved: they are updated together with that.
void CanvasTree::RefreshMoved() {
    std::vector<Ref<RectTransform>> moved;
    moved.swap(s_Moved);
    for (const Ref<RectTransform>& ref : moved) {
        if (!ref || !ref->GetSceneObject().IsActiveInHierarchy())
            continue;
        bool isDone = false;
        for (const Transform* above = ref->Parent(); above && !isDone; above = above->Parent())
            if (const RectTransform* rect = RectTransform::Of(above))
                isDone = rect->m_IsMoved;
        if (!isDone)
            Refresh(ref->GetSceneObject());
    }
    for (const Ref<RectTransform>& ref : moved)
        if (ref)
            ref->m_IsMoved = false;
}

void CanvasTree::UpdateList() {
    const Canvas& root = *m_Canvas.Root();
    const CanvasMode mode = root.ModeInForce();
    m_List.Place = mode == CanvasMode::Overlay  ? DrawList::Where::Overlay
                   : mode == CanvasMode::Camera ? DrawList::Where::Camera
                                                : DrawList::Where::World;
    m_List.OnlyCamera = mode == CanvasMode::Camera ? root.WorldCamera() : nullptr;
    m_List.Holder = &m_Canvas.GetSceneObject();
    m_List.Layer = root.GetSceneObject().Layer();
    m_List.Placement = mode == CanvasMode::Overlay ? Matrix{} : root.GetRectTransform().LocalToWorld();
    m_List.Middle = MiddleOfList();
    if (m_List.SortingLayer != m_Canvas.SortingLayerName())
        m_List.SortingLayer = m_Canvas.SortingLayerName();
    m_List.SortingOrder = m_Canvas.SortingOrder();
}

// The point from which the canvas's distance to a camera is measured, in the space of the root canvas: the position of the canvas's
// object. A nested canvas that lies flat on the outer one gets the outer one's point: with a point of its own, it could be
// farther away when both are seen at an angle, and disappear behind the outer canvas. Canvases nested on a world canvas without
// elements of its own keep their own points, so that the nearer of two name plates covers the other.
Vector3 CanvasTree::MiddleOfList() const {
    constexpr float Nothing = 0.01f;  // smaller differences in z are rounding errors
    Vector3 middle;
    for (const Transform *node = &m_Canvas.GetTransform(), *root = &m_Canvas.Root()->GetTransform(); node != root; node = node->Parent())
        middle = node->LocalPosition() + node->LocalRotation() * Scale(node->LocalScale(), middle);
    const bool liesOnOuter = m_Outer && std::fabs(middle.z - m_Outer->m_List.Middle.z) < Nothing &&
                             (m_List.Place != DrawList::Where::World || !m_Outer->m_Elements->empty());
    return liesOnOuter ? m_Outer->m_List.Middle : middle;
}

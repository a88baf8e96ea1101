#pragma once

struct MoveEvent;
struct PointerEvent;
struct UiEvent;
struct Vector2;

// Second base classes for components, one for each kind of user-interface event. An event that reaches an object goes to
// all enabled components on it that have the matching base. `Hook` is the name in the log.

// --- Pointer ---

class PointerEnterHandler {
public:
    static constexpr const char* Hook = "OnPointerEnter";
    // Called on the object that comes under the pointer and on its ancestors, except those that the pointer was on already. Also
    // called while something is dragged.
    virtual void OnPointerEnter(PointerEvent& event) = 0;

protected:
    virtual ~PointerEnterHandler() = default;
};

class PointerExitHandler {
public:
    static constexpr const char* Hook = "OnPointerExit";
    virtual void OnPointerExit(PointerEvent& event) = 0;

protected:
    virtual ~PointerExitHandler() = default;
};

class PointerDownHandler {
public:
    static constexpr const char* Hook = "OnPointerDown";
    virtual void OnPointerDown(PointerEvent& event) = 0;

protected:
    virtual ~PointerDownHandler() = default;
};

class PointerUpHandler {
public:
    static constexpr const char* Hook = "OnPointerUp";
    // Called wherever the pointer is by then, but only on the object that got OnPointerDown or, if none did, on the one that would
    // get OnPointerClick.
    virtual void OnPointerUp(PointerEvent& event) = 0;

protected:
    virtual ~PointerUpHandler() = default;
};

class PointerClickHandler {
public:
    static constexpr const char* Hook = "OnPointerClick";
    virtual void OnPointerClick(PointerEvent& event) = 0;

protected:
    virtual ~PointerClickHandler() = default;
};

// All drag events of a press go to one object: the one under the pointer if it has a DragHandler, else its nearest ancestor
// that has one. DirectedDragHandler can change that.
class DragHandler {
public:
    static constexpr const char* Hook = "OnDrag";
    virtual void OnDrag(PointerEvent& event) = 0;

protected:
    virtual ~DragHandler() = default;
};

// For a DragHandler that only moves along some directions. A drag in another direction goes to the next DragHandler above
// whose MovesAlong accepts that direction: so a page scrolls up and down although the finger is on a list in it that scrolls
// sideways. The list keeps the drag if there is no such page, or if a DragHandler without MovesAlong lies between the two.
class DirectedDragHandler {
public:
    virtual bool MovesAlong(Vector2 way) const = 0;  // on the screen

protected:
    virtual ~DirectedDragHandler() = default;
};

// Called for a press on the object or anything below it, whichever object a drag would go to: so a press stops a list
// that glides.
class DragPressHandler {
public:
    static constexpr const char* Hook = "OnDragPress";
    virtual void OnDragPress(PointerEvent& event) = 0;

protected:
    virtual ~DragPressHandler() = default;
};

class BeginDragHandler {
public:
    static constexpr const char* Hook = "OnBeginDrag";
    virtual void OnBeginDrag(PointerEvent& event) = 0;

protected:
    virtual ~BeginDragHandler() = default;
};

class EndDragHandler {
public:
    static constexpr const char* Hook = "OnEndDrag";
    virtual void OnEndDrag(PointerEvent& event) = 0;

protected:
    virtual ~EndDragHandler() = default;
};

class DropHandler {
public:
    static constexpr const char* Hook = "OnDrop";
    // Called when event.DraggedObject is dropped on this object or anything below it, before OnEndDrag.
    virtual void OnDrop(PointerEvent& event) = 0;

protected:
    virtual ~DropHandler() = default;
};

class ScrollHandler {
public:
    static constexpr const char* Hook = "OnScroll";
    virtual void OnScroll(PointerEvent& event) = 0;

protected:
    virtual ~ScrollHandler() = default;
};

// --- Selection ---

// For controls: a press on one, or on something below it, selects it. A press on anything else clears the selection.
class SelectedByPress {
public:
    virtual bool CanBeSelected() const = 0;  // false while it can't be used

protected:
    virtual ~SelectedByPress() = default;
};

class SelectHandler {
public:
    static constexpr const char* Hook = "OnSelect";
    virtual void OnSelect(UiEvent& event) = 0;

protected:
    virtual ~SelectHandler() = default;
};

class DeselectHandler {
public:
    static constexpr const char* Hook = "OnDeselect";
    virtual void OnDeselect(UiEvent& event) = 0;

protected:
    virtual ~DeselectHandler() = default;
};

class UpdateSelectedHandler {
public:
    static constexpr const char* Hook = "OnUpdateSelected";
    // Called once a frame while selected, before all other events. If a handler sets event.IsUsed, keys don't submit,
    // cancel or move in this frame.
    virtual void OnUpdateSelected(UiEvent& event) = 0;

protected:
    virtual ~UpdateSelectedHandler() = default;
};

class SubmitHandler {
public:
    static constexpr const char* Hook = "OnSubmit";
    virtual void OnSubmit(UiEvent& event) = 0;

protected:
    virtual ~SubmitHandler() = default;
};

class CancelHandler {
public:
    static constexpr const char* Hook = "OnCancel";
    virtual void OnCancel(UiEvent& event) = 0;

protected:
    virtual ~CancelHandler() = default;
};

class MoveHandler {
public:
    static constexpr const char* Hook = "OnMove";
    virtual void OnMove(MoveEvent& event) = 0;

protected:
    virtual ~MoveHandler() = default;
};

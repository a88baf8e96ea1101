#pragma once

#include "engine/events/PointerEvent.h"
#include "engine/events/RayCaster.h"
#include "engine/object/Behaviour.h"
#include "engine/script/Event.h"

#include <memory>
#include <vector>

class PointerTrack;
template <class T> class Class;

// Turns touches, mouse and keys into events of the objects they are on, and knows which control is selected. There may be
// none; of several the one that was enabled first works. Switched off, no object gets any event.
class EventSystem : public Behaviour {
public:
    static EventSystem* Current();  // none while there is no enabled one
    // The one that this frame's fingers came to: one of them may have switched it off since.
    static EventSystem* OfThisFrame();

    // Phase 4 of a frame.
    static void RunFrame();

    // So many pixels away from where it was pressed a pointer begins to drag; 0: with any movement.
    int DragThreshold() const { return m_DragThreshold; }
    void SetDragThreshold(int pixels) { m_DragThreshold = pixels; }

    // Gets the keys, but can't be pressed by them while something covers it. Stays selected after the release of the press
    // that selected it.
    SceneObject* Selected() const;
    void Select(SceneObject* object);  // none: clears the selection

    // While something lies open in front of everything, such as a list, it listens here to be closed. The back key is its own
    // unless the selected control uses it.
    static inline Event<> OnBackKey;
    // Whether one of them has used the back key in this frame. Nobody else should.
    bool HasUsedBackKey() const;

    // Whether a finger is on an element of a canvas, from the frame on in which it lands. Without one: the mouse, or the
    // first finger.
    bool IsPointerOverElement(int pointerId = 0) const;
    // The pointers that have entered this object, and those that pressed it and haven't let go.
    std::vector<int> PointersOn(const SceneObject& object) const;
    std::vector<int> PointersPressing(const SceneObject& object) const;

    void OnEnabled() override;
    void OnDisabled() override;

private:
    friend class PointerTrack;
    static const Class<EventSystem> s_Class;

    void TellSelected();
    void FollowPointers();
    void SelectPressed(SceneObject* pressed);

    int m_DragThreshold = 5;
    Ref<SceneObject> m_Selected;
    int m_BackKeyUsed = -1;  // the last frame of it
    std::vector<std::shared_ptr<PointerTrack>> m_Pointers;
};

#pragma once

#include "engine/events/PointerEvent.h"
#include "engine/events/RayCaster.h"
#include "engine/object/Behaviour.h"
#include "engine/script/Event.h"

#include <memory>
#include <vector>

class PointerTrack;
template <class T> class Class;

// Turns touches, the mouse and keys into events for the objects that they concern, and knows which control is selected.
// While no EventSystem is enabled, touches, the mouse and keys cause no such events; of several, the one that was enabled first works.
class EventSystem : public Behaviour {
public:
    static EventSystem* Current();  // nothing while none is enabled
    // Returns Current. If no event system is enabled any more, returns the one that has handled this frame's pointers, or null.
    static EventSystem* OfThisFrame();

    // Called by MainLoop in phase 4 of a frame.
    static void RunFrame();

    // How many pixels a pointer has to move from where it was pressed before it drags; 0: any movement drags.
    int DragThreshold() const { return m_DragThreshold; }
    void SetDragThreshold(int pixels) { m_DragThreshold = pixels; }

    // The control that gets the keys. While something covers it, keys can't press it. It stays selected after the press
    // that selected it has ended.
    SceneObject* Selected() const;
    void Select(SceneObject* object);  // nothing: clears the selection

    // Raised by the back key, unless the selected control uses it. For what lies open in front of everything, such as
    // the list of a Dropdown: it listens while it is open, and closes.
    static inline Event<> OnBackKey;
    // Whether the selected control or a listener of OnBackKey has used the back key in this frame. Then nothing else should
    // react to it.
    bool HasUsedBackKey() const;

    // Whether a pointer is on an element of a canvas: for a finger, from the frame on in which it lands. Pointer 0 is
    // the first finger or the mouse.
    bool IsPointerOverElement(int pointerId = 0) const;
    // The Ids of the pointers that are on this object or anything below it. The right and middle mouse buttons don't count.
    std::vector<int> PointersOn(const SceneObject& object) const;
    // The Ids of the pointers that are held down, and whose press went to this object.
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
    int m_BackKeyUsed = -1;  // the last frame in which the back key was used
    std::vector<std::shared_ptr<PointerTrack>> m_Pointers;
};

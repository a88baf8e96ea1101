#pragma once

#include "engine/object/Behaviour.h"

template <class T> class Class;

// For components, as a second base: called when a CanvasGroup on their object or above it makes controls usable or unusable.
class CanvasGroupListener {
public:
    virtual void OnCanvasGroupChanged() = 0;

protected:
    virtual ~CanvasGroupListener() = default;
};

// Fades its object and everything below it, keeps the controls there from being used, or lets the pointer through to what lies
// behind. Groups further up in the tree count too.
class CanvasGroup : public Behaviour {
public:
    float Alpha() const { return m_Alpha; }  // multiplies the opacity of the object and everything below it
    void SetAlpha(float alpha);
    bool IsInteractable() const { return m_Interactable; }  // false: the player can't use the controls on the object and below it
    void SetInteractable(bool on);
    bool BlocksRaycasts() const { return m_BlocksRaycasts; }  // off: the pointer goes through to what lies behind
    void SetBlocksRaycasts(bool on);

    // Whether all groups on the object and above it let controls be used.
    static bool AllowsInteraction(const SceneObject& object);

    void OnEnabled() override;
    void OnDisabled() override;

private:
    static const Class<CanvasGroup> s_Class;

    void Apply();
    void TellControls();

    float m_Alpha = 1;
    bool m_Interactable = true;
    bool m_BlocksRaycasts = true;
};

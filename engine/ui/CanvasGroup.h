#pragma once

#include "engine/object/Behaviour.h"

template <class T> class Class;

// For components, as a second base: called when a group on their object or above starts or stops letting controls be used.
class CanvasGroupListener {
public:
    virtual void OnCanvasGroupChanged() = 0;

protected:
    virtual ~CanvasGroupListener() = default;
};

// Rules over its object and all below it. Groups above it count too.
class CanvasGroup : public Behaviour {
public:
    float Alpha() const { return m_Alpha; }  // multiplies the opacity of everything
    void SetAlpha(float alpha);
    bool IsInteractable() const { return m_Interactable; }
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

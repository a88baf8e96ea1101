/*
 * Counts the warm time down by the length of each frame: with 1 second and frames of 0.25, the
 * fourth removes the scene object and announces Hatched.
 */
#include "client/sample/Egg.h"

#include "engine/frame/Clock.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

void Egg::OnFrame() {
    m_WarmSeconds -= Clock::DeltaTime();
    if (m_WarmSeconds > 0)
        return;
    Destroy(&GetSceneObject());
    Hatched(this);
}

const Class<Egg> Egg::s_Class("Egg", [](Builder<Egg>& c) {
    c.Base<Behaviour>();
    c.Saved("WarmSeconds", &Egg::m_WarmSeconds);
    c.Variable("Hatched", &Egg::Hatched);
});

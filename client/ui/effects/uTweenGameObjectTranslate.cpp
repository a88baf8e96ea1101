/*
 * Fixes the start of the way once, while the end may go on moving.
 */
#include "client/ui/effects/uTweenGameObjectTranslate.h"

#include "engine/object/Class.h"

std::optional<Vector3> uTweenGameObjectTranslate::Start() {
    // Begin has already set this. Otherwise each step tries until `from` exists; later moves of
    // `from` no longer matter.
    if (!m_FirstStart)
        m_FirstStart = PositionOf(from);
    return m_FirstStart;
}

const Class<uTweenGameObjectTranslate> uTweenGameObjectTranslate::s_Class(
    "Motiva.uTweenGameObjectTranslate", [](Builder<uTweenGameObjectTranslate>& c) {
        c.Base<uTween<Ref<SceneObject>>>();
        // The object's position in the world.
        c.Property("value", &uTweenGameObjectTranslate::Position, &uTweenGameObjectTranslate::SetPosition);
        c.Function("Begin", &uTweenGameObjectTranslate::Begin, Defaults(1, 0));
        c.OneErrorText("Begin");
    });

#pragma once

#include "engine/draw/RenderSettings.h"
#include "engine/draw/Texture.h"
#include "engine/object/Behaviour.h"

#include <vector>

class SceneObject;
template <class T> class Class;

// Keeps a list of baked light maps in a scene. Nothing is drawn with them.
class SerializedLightmapSetting final : public Behaviour {
private:
    static const Class<SerializedLightmapSetting> s_Class;

    std::vector<Use<Texture>> lightmapFar, lightmapNear;  // the light's colours are in lightmapFar, its directions in lightmapNear
    LightMapMode mode = LightMapMode::NonDirectional;     // has no effect
    bool internalFlag = false;                            // has no effect
    std::vector<Ref<SceneObject>> m_ModifyObjs;           // has no effect
};

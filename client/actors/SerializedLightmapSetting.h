#pragma once

#include "engine/draw/RenderSettings.h"
#include "engine/draw/Texture.h"
#include "engine/object/Behaviour.h"

#include <vector>

class SceneObject;
template <class T> class Class;

// Light that was baked for the objects of a scene, by number of its map. It only keeps it: the scene's own light stays.
class SerializedLightmapSetting final : public Behaviour {
private:
    static const Class<SerializedLightmapSetting> s_Class;

    std::vector<Use<Texture>> lightmapFar, lightmapNear;  // colours, and where they come from
    LightMapMode mode = LightMapMode::NonDirectional;
    bool internalFlag = false;
    std::vector<Ref<SceneObject>> m_ModifyObjs;
};

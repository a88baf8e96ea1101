/*
 * Registers the component and its five saved fields by name, which lets stored data fill them
 * although they are private; no function here reads them.
 */
#include "client/actors/SerializedLightmapSetting.h"

#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

const Class<SerializedLightmapSetting> SerializedLightmapSetting::s_Class(
    "SerializedLightmapSetting", [](Builder<SerializedLightmapSetting>& c) {
        c.Base<Behaviour>();
        c.Saved("lightmapFar", &SerializedLightmapSetting::lightmapFar);
        c.Saved("lightmapNear", &SerializedLightmapSetting::lightmapNear);
        c.Saved("mode", &SerializedLightmapSetting::mode);
        c.Saved("internalFlag", &SerializedLightmapSetting::internalFlag);
        c.Saved("m_ModifyObjs", &SerializedLightmapSetting::m_ModifyObjs);
    });

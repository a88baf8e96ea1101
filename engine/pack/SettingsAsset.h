#pragma once

#include "engine/object/Asset.h"

template <class T> class Class;

// Base of settings that are written in content files: class defaults first, written values over them. There is one
// object for the whole run, shared by all who ask for it; changes stay in memory and are never written back.
//
//     const auto* config = Resources::Load<ClientConfig>("ClientConfig");
class SettingsAsset : public Asset {
protected:
    // Never unloaded as unused: changes made in memory would be lost.
    SettingsAsset() { HideFlags = HelperFlags; }

private:
    static const Class<SettingsAsset> s_Class;
};

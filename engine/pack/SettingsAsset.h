#pragma once

#include "engine/object/Asset.h"

template <class T> class Class;

// Base of settings that are written in content files: class defaults first, written values over them. All who load such
// an asset share one object. Changes to it stay in memory, and are never written back.
class SettingsAsset : public Asset {
protected:
    // Never unloaded as unused: changes made in memory would be lost.
    SettingsAsset() { HideFlags = HelperFlags; }

private:
    static const Class<SettingsAsset> s_Class;
};

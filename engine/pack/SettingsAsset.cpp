#include "engine/pack/SettingsAsset.h"

const Class<SettingsAsset> SettingsAsset::s_Class("SettingsAsset", [](Builder<SettingsAsset>& c) { c.Base<Asset>(); });

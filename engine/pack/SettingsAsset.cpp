/*
 * Registers the settings base class under Asset, without saved fields.
 */
#include "engine/pack/SettingsAsset.h"

#include "engine/object/Class.h"

const Class<SettingsAsset> SettingsAsset::s_Class("SettingsAsset", [](Builder<SettingsAsset>& c) { c.Base<Asset>(); });

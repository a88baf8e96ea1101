/*
 * Registers Asset as a class derived from Object, without further members.
 */
#include "engine/object/Asset.h"

#include "engine/object/Class.h"

const Class<Asset> Asset::s_Class("Asset", [](Builder<Asset>& c) { c.Base<Object>(); });

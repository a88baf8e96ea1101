#include "client/scripting/LuaHelper.h"

#include "client/boot/update/ResourceUpdateModule.h"

bool LuaHelper::IsReviewMode() { return ResourceUpdateModule::IsIOSSPMode; }

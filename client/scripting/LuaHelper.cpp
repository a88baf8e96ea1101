/*
 * Gives scripts and native code short ways to the running client: the audio manager is looked up
 * in AppFacade at each call, and the review mode is read from ResourceUpdateModule.
 */
#include "client/scripting/LuaHelper.h"

#include "client/audio/AudioManager.h"
#include "client/boot/update/ResourceUpdateModule.h"
#include "client/framework/AppFacade.h"
#include "engine/object/Class.h"

AudioManager* LuaHelper::GetAudioManager() { return AppFacade::Instance().GetManager<AudioManager>("AudioMgr"); }
bool LuaHelper::IsReviewMode() { return ResourceUpdateModule::IsIOSSPMode; }

const Class<LuaHelper> LuaHelper::s_Class("LuaHelper", [](Builder<LuaHelper>& c) {
    c.Function("GetAudioManager", &LuaHelper::GetAudioManager);
    c.Function("IsReviewMode", &LuaHelper::IsReviewMode);
});

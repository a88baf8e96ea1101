/*
 * Registers each hook with CameraRender for exactly as long as it lives.
 */
#include "engine/draw/DrawHooks.h"

#include "engine/draw/CameraRender.h"

BeforeDrawHook::BeforeDrawHook() { CameraRender::Add(*this); }
BeforeDrawHook::~BeforeDrawHook() { CameraRender::Remove(*this); }

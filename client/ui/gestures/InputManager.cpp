/*
 * Offers one shared tap recognizer and one shared pan recognizer to any number of receivers. The
 * list of receivers outlasts the recognizers: a reset makes new ones and subscribes everybody
 * again. Each switch adds its recognizer to Fingrid or removes it.
 */
#include "client/ui/gestures/InputManager.h"

#include "client/ui/gestures/Fingrid.h"
#include "engine/object/Class.h"

#include <algorithm>
#include <utility>

void InputManager::OnCreated() {
    // Has to come first, as the switches below hand the recognizers to Fingrid.
    ResetInputManager();
    SetEnableTap(true);
    SetEnablePan(true);
}

void InputManager::SetEnableTap(bool enable) {
    // Acts on a change alone, so enabling twice doesn't add the recognizer twice.
    if (std::exchange(m_EnableTap, enable) != enable)
        enable ? Fingrid::addGestureRecognizer(tapRecognizer) : Fingrid::removeGestureRecognizer(tapRecognizer);
}

void InputManager::SetEnablePan(bool enable) {
    if (std::exchange(m_EnablePan, enable) != enable)
        enable ? Fingrid::addGestureRecognizer(panRecognizer) : Fingrid::removeGestureRecognizer(panRecognizer);
}

void InputManager::ResetInputManager() {
    const bool tap = m_EnableTap, pan = m_EnablePan;
    // The old recognizers must leave Fingrid before they are replaced. Later, the switches would
    // try to remove new ones that were never added.
    SetEnableTap(false);
    SetEnablePan(false);
    tapRecognizer = std::make_shared<FGTapRecognizer>(TapMaxDuration, TapMaxDeltaMovement);
    panRecognizer = std::make_shared<FGPanRecognizer>(PanMinDistance);
    std::ranges::for_each(receivers, [this](const Handlers& receiver) { Subscribe(receiver); });
    SetEnableTap(tap);
    SetEnablePan(pan);
}

void InputManager::Add(const Handlers& receiver) {
    std::erase_if(receivers, [](const Handlers& each) { return each.Tap.IsOver(); });
    // A second subscription would call the same receiver twice for each gesture.
    if (std::ranges::find(receivers, receiver) != receivers.end())
        return;
    receivers.push_back(receiver);
    Subscribe(receiver);
}

void InputManager::Subscribe(const Handlers& receiver) {
    tapRecognizer->gestureRecognizedEvent.Add(receiver.Tap);
    panRecognizer->gestureRecognizedEvent.Add(receiver.Pan);
    panRecognizer->gestureCompleteEvent.Add(receiver.PanComplete);
}

void InputManager::Remove(const Handlers& receiver) {
    if (!std::erase(receivers, receiver))
        return;
    tapRecognizer->gestureRecognizedEvent.Remove(receiver.Tap);
    panRecognizer->gestureRecognizedEvent.Remove(receiver.Pan);
    panRecognizer->gestureCompleteEvent.Remove(receiver.PanComplete);
}

const Class<InputManager> InputManager::s_Class("VantorFramework.InputManager", [](Builder<InputManager>& c) { c.Base<Manager>(); });

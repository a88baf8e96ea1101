#pragma once

#include "client/framework/messages/Manager.h"
#include "client/ui/gestures/FGPanRecognizer.h"
#include "client/ui/gestures/FGTapRecognizer.h"

#include <concepts>
#include <memory>
#include <vector>

// Reports every tap and drag, anywhere on the screen, to native code.
class InputManager final : public Manager {
public:
    static constexpr float TapMaxDuration = 0.5f;     // seconds of game time
    static constexpr float TapMaxDeltaMovement = 5;   // centimetres sideways, and as many up or down
    static constexpr float PanMinDistance = 0.5f;     // centimetres

    class IInputReceiver {
    public:
        virtual ~IInputReceiver() = default;
        virtual void OnGestureTap(FGTapRecognizer* tap) = 0;
        virtual void OnGesturePan(FGPanRecognizer* pan) = 0;          // each movement
        virtual void OnGesturePanComplete(FGPanRecognizer* pan) = 0;
    };

    // Receivers are called in the order in which they were added. To add one twice has no effect. Receivers that were
    // destroyed are skipped.
    template <std::derived_from<IInputReceiver> T> void AddReceiver(T* receiver) { Add(HandlersOf(receiver)); }
    template <std::derived_from<IInputReceiver> T> void RemoveReceiver(T* receiver) { Remove(HandlersOf(receiver)); }

    bool EnableTap() const { return m_EnableTap; }
    void SetEnableTap(bool enable);
    bool EnablePan() const { return m_EnablePan; }
    void SetEnablePan(bool enable);

    // Drops gestures that are under way. Receivers, EnableTap and EnablePan stay as they are.
    void ResetInputManager();

    void OnCreated() override;

private:
    static const Class<InputManager> s_Class;

    struct Handlers {
        Callback<void(FGTapRecognizer*)> Tap;
        Callback<void(FGPanRecognizer*)> Pan, PanComplete;
        bool operator==(const Handlers& other) const { return Tap == other.Tap; }
    };
    template <class T> static Handlers HandlersOf(T* receiver) {
        return {{receiver, &IInputReceiver::OnGestureTap},
                {receiver, &IInputReceiver::OnGesturePan},
                {receiver, &IInputReceiver::OnGesturePanComplete}};
    }
    void Add(const Handlers& receiver);
    void Remove(const Handlers& receiver);
    void Subscribe(const Handlers& receiver);

    std::shared_ptr<FGTapRecognizer> tapRecognizer;
    std::shared_ptr<FGPanRecognizer> panRecognizer;
    bool m_EnableTap = false, m_EnablePan = false;
    std::vector<Handlers> receivers;
};

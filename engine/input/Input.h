#pragma once

#include "engine/math/Vector.h"

#include <string_view>
#include <vector>

class InputTrace;
template <class T> class Class;

enum class TouchPhase : int { Began = 0, Moved = 1, Stationary = 2, Ended = 3, Canceled = 4 };

// One finger on the screen. Positions are pixels from the bottom left.
struct Touch {
    int FingerId = 0;       // the lowest that was free when it landed
    Vector2 Position;
    Vector2 DeltaPosition;  // since the last frame
    float DeltaTime = 0;    // since the last frame, whatever the time scale
    int TapCount = 1;       // 2 for the second of two quick taps at one place
    TouchPhase Phase = TouchPhase::Began;

private:
    static const Class<Touch> s_Class;
};

// What the player does, as it stands for the whole of this frame. Keys are in Keyboard.h.
namespace Input {

// Phase 2 of a frame: takes over what came in since the last one.
void BeginFrame();
// From now on this comes in, too.
void Play(InputTrace trace);

// In the order of landing. Each one says Ended or Canceled in one frame and is gone in the next; one that lands and lifts
// between two frames says Began first and Ended a frame later. The left mouse button is a finger, too.
const std::vector<Touch>& Touches();
inline constexpr bool IsTouchSupported = true;

// The first finger, or the left mouse button: went down or up in this frame, anywhere on the screen.
bool WasPressed();
bool WasReleased();
// The left mouse button itself: never true for a finger.
bool IsMouseHeld();
// Where the mouse is, or the first finger was last.
Vector2 PointerPosition();

// "Horizontal" and "Vertical", -1 to 1: what the joystick on the screen says. Others are 0 until they are set.
float Axis(std::string_view name);
void SetAxis(std::string_view name, float value);

// In g, along the device's own axes. On a desktop that of a phone held upright.
Vector3 Acceleration();
void SetAcceleration(const Vector3& g);

}  // namespace Input

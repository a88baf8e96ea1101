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
    Vector2 DeltaPosition;                 // since the last frame
    float DeltaTime = 0;                   // since the last frame, whatever the time scale
    int TapCount = 1;                      // 2 for the second of two quick taps at one place
    TouchPhase Phase = TouchPhase::Began;  // Began in the first frame, Ended or Canceled in the last one

private:
    static const Class<Touch> s_Class;
};

// What the player does, as it stands for the whole of this frame. Keys are in Keyboard.
namespace Input {

// Phase 2 of a frame: takes over the input that came in since the last frame.
void BeginFrame();
// Plays the trace from now on, besides all other input.
void Play(InputTrace trace);

// The fingers on the screen, in the order of landing. Each is Ended or Canceled for one frame, and then gone. One that
// lands and lifts between two frames is Began first, and Ended a frame later. The left mouse button is a finger, too.
const std::vector<Touch>& Touches();
inline constexpr bool IsTouchSupported = true;

// Whether the first finger, or the left mouse button, went down in this frame, anywhere on the screen.
bool WasPressed();
// Whether the first finger, or the left mouse button, went up in this frame.
bool WasReleased();
// Whether the left mouse button itself is held: never true for a finger.
bool IsMouseHeld();
// Where the first finger is, in pixels from the bottom left. Without a finger: where the mouse is, or else where either
// was last.
Vector2 PointerPosition();

// Returns the value of an axis, -1 to 1. The joystick on the screen sets "Horizontal" and "Vertical". An axis that was
// never set is 0.
float Axis(std::string_view name);
// Sets what Axis returns. The name can be a new one; values are kept within -1 to 1.
void SetAxis(std::string_view name, float value);

// The device's acceleration in g, along its own axes. On a desktop, it is that of a phone held upright.
Vector3 Acceleration();
void SetAcceleration(const Vector3& g);

}  // namespace Input

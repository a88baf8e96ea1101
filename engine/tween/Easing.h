#pragma once

// How a tween's way is spread over its time.
enum class Easing : int {
    Linear,
    QuarticIn,  // begins slowly: the fourth power of the time
};

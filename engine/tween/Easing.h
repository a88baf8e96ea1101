#pragma once

// How a tween's progress depends on the time that has passed.
enum class Easing : int {
    Linear,
    QuarticIn,  // begins slowly: the fourth power of the time
};

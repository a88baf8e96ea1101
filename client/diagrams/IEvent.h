#pragma once

namespace VoronoiQuillon {

// Something that happens when the sweep line, which comes down from above, reaches a height.
class IEvent {
public:
    virtual float X() const = 0;
    virtual float Y() const = 0;
    virtual float GetDistanceToLine() const = 0;  // that height

protected:
    ~IEvent() = default;
};

}  // namespace VoronoiQuillon

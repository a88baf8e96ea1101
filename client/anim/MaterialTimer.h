#pragma once

#include "client/anim/Timer.h"
#include "engine/math/Vector.h"

#include <string>
#include <variant>

class SceneObject;

// Blends a property of an object's own material from one value to another, and leaves it there.
class MaterialTimer : public Timer {
public:
    MaterialTimer(float triggerTime, float holdTime, float blendTime, SceneObject* obj, std::string propertyName, float from, float to);
    MaterialTimer(float triggerTime, float holdTime, float blendTime, SceneObject* obj, std::string propertyName, const Vector4& from,
                  const Vector4& to);

protected:
    void OnTimerInit() override { Write(0); }
    void OnTimerUpdate(float stepTime) override;

private:
    template <class T> struct Range {
        T From, To;
    };

    void Write(float part) const;

    float BlendTime, BlendElapsed = 0;
    Ref<SceneObject> GameObj;
    std::string PropertyName;
    std::variant<Range<float>, Range<Vector4>> m_Values;
};

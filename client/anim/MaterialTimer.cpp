#include "client/anim/MaterialTimer.h"

#include "engine/draw/Renderer.h"
#include "engine/math/Math.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

#include <utility>

MaterialTimer::MaterialTimer(float triggerTime, float holdTime, float blendTime, SceneObject* obj, std::string propertyName, float from,
                             float to)
    : Timer(triggerTime, holdTime),
      BlendTime(blendTime),
      GameObj(obj),
      PropertyName(std::move(propertyName)),
      m_Values(Range<float>{from, to}) {}

MaterialTimer::MaterialTimer(float triggerTime, float holdTime, float blendTime, SceneObject* obj, std::string propertyName,
                             const Vector4& from, const Vector4& to)
    : Timer(triggerTime, holdTime),
      BlendTime(blendTime),
      GameObj(obj),
      PropertyName(std::move(propertyName)),
      m_Values(Range<Vector4>{from, to}) {}

void MaterialTimer::OnTimerUpdate(float stepTime) {
    Write(BlendTime > 0 ? BlendElapsed / BlendTime : 1);
    BlendElapsed += stepTime;
}

void MaterialTimer::Write(float part) const {
    const Ref material = GameObj->Need<Renderer>().OwnMaterial();
    if (const auto* const numbers = std::get_if<Range<float>>(&m_Values))
        material->SetFloat(PropertyName, Math::Lerp(numbers->From, numbers->To, part));
    else if (const auto* const vectors = std::get_if<Range<Vector4>>(&m_Values))
        material->SetVector(PropertyName, Lerp(vectors->From, vectors->To, part));
}

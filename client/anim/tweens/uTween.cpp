#include "client/anim/tweens/uTween.h"

#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

namespace {

template <class T> void Describe(Builder<uTween<T>>& c) {
    c.template Base<uTweener>();
    c.Field("from", &uTween<T>::from);
    c.Field("to", &uTween<T>::to);
    c.Property("value", &uTween<T>::Value, &uTween<T>::SetValue);
}

}  // namespace

template <> const Class<uTween<float>> uTween<float>::s_Class("Motiva.uTween_float", Describe<float>);
template <> const Class<uTween<Vector2>> uTween<Vector2>::s_Class("Motiva.uTween_Vector2", Describe<Vector2>);
template <> const Class<uTween<Vector3>> uTween<Vector3>::s_Class("Motiva.uTween_Vector3", Describe<Vector3>);
template <> const Class<uTween<Color>> uTween<Color>::s_Class("Motiva.uTween_Color", Describe<Color>);
template <>
const Class<uTween<Ref<SceneObject>>> uTween<Ref<SceneObject>>::s_Class("Motiva.uTween_SceneObject", Describe<Ref<SceneObject>>);

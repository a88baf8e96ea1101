#pragma once

#include "engine/object/Behaviour.h"
#include "engine/object/Transform.h"

class BezierCurve;

// How the two handles of a point go together. Connected: each mirrors the other, so that the curve has no corner there. None becomes
// Broken with the first handle that is set.
enum class HandleStyle : int { Connected = 0, Broken = 1, None = 2 };

// A point of a BezierCurve, and the direction of view there. Each handle is a place that pulls the curve towards itself, stored as an
// offset from the point, in this object's own space.
class BezierPoint final : public Behaviour {
public:
    HandleStyle handleStyle = HandleStyle::Connected;

    BezierCurve* Curve() const;
    void SetCurve(BezierCurve& curve);  // takes the point off its former curve, and adds it at the end of this one

    Vector3 Position() const { return GetTransform().Position(); }
    void SetPosition(const Vector3& position) { GetTransform().SetPosition(position); }
    const Vector3& LocalPosition() const { return GetTransform().LocalPosition(); }
    void SetLocalPosition(const Vector3& position) { GetTransform().SetLocalPosition(position); }

    const Vector3& Direction() const { return _direction; }  // angles in degrees
    void SetDirection(const Vector3& angles);

    const Vector3& Handle1() const { return _handle1; }  // on the way to this point
    void SetHandle1(const Vector3& handle) { SetHandle(_handle1, _handle2, handle); }
    const Vector3& Handle2() const { return _handle2; }  // on the way from it
    void SetHandle2(const Vector3& handle) { SetHandle(_handle2, _handle1, handle); }
    // The handles as positions in the world, not as offsets.
    Vector3 GlobalHandle1() const { return GetTransform().TransformPoint(_handle1); }
    void SetGlobalHandle1(const Vector3& place) { SetHandle1(GetTransform().InverseTransformPoint(place)); }
    Vector3 GlobalHandle2() const { return GetTransform().TransformPoint(_handle2); }
    void SetGlobalHandle2(const Vector3& place) { SetHandle2(GetTransform().InverseTransformPoint(place)); }

    void OnFrame() override;  // tells the curve when this point has moved

private:
    static const Class<BezierPoint> s_Class;

    void SetHandle(Vector3& handle, Vector3& other, const Vector3& value);
    void TellCurve();

    Ref<BezierCurve> _curve;
    Vector3 _direction, _handle1, _handle2;
    Vector3 lastPosition;
};

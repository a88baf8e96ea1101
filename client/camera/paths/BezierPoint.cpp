#include "client/camera/paths/BezierPoint.h"

#include "client/camera/paths/BezierCurve.h"
#include "engine/object/Class.h"

BezierCurve* BezierPoint::Curve() const { return _curve.Get(); }

void BezierPoint::SetCurve(BezierCurve& curve) {
    if (_curve)
        _curve->RemovePoint(this);
    _curve = &curve;
    curve.AddPoint(this);
}

void BezierPoint::SetDirection(const Vector3& angles) {
    if (angles == _direction)
        return;
    _direction = angles;
    TellCurve();
}

void BezierPoint::SetHandle(Vector3& handle, Vector3& other, const Vector3& value) {
    if (value == handle)
        return;
    handle = value;
    if (handleStyle == HandleStyle::Connected)
        other = -value;
    else
        handleStyle = HandleStyle::Broken;
    TellCurve();
}

void BezierPoint::TellCurve() {
    if (_curve)
        _curve->SetDirty();
}

void BezierPoint::OnFrame() {
    if (!_curve || _curve->IsDirty() || Position() == lastPosition)
        return;
    lastPosition = Position();
    _curve->SetDirty();
}

static const Class<HandleStyle> s_HandleStyle("HandleStyle");

const Class<BezierPoint> BezierPoint::s_Class("BezierPoint", [](Builder<BezierPoint>& c) {
    c.Base<Behaviour>();
    c.Saved("_curve", &BezierPoint::_curve);  // the BezierCurve that has this among its points
    c.Saved("handleStyle", &BezierPoint::handleStyle);
    c.Saved("_direction", &BezierPoint::_direction);  // which way one looks here: angles in degrees, in the world
    c.Saved("_handle1", &BezierPoint::_handle1);      // pulls the curve before this point; an offset from the point
    c.Saved("_handle2", &BezierPoint::_handle2);      // pulls the curve after this point; set both handles: content doesn't mirror them
});

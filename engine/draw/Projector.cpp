/*
 * Registers each enabled projector with CameraRender and computes the matrix that takes world
 * positions to its picture.
 */
#include "engine/draw/Projector.h"

#include "engine/draw/CameraRender.h"
#include "engine/object/Class.h"
#include "engine/object/Transform.h"

void Projector::OnEnabled() { CameraRender::Add(*this); }
void Projector::OnDisabled() { CameraRender::Remove(*this); }

// Read the product from right to left: world to projector, flipped z, projection, then -1 to 1
// onto 0 to 1. A point straight ahead at the near distance lands at 0.5, 0.5, 0. In perspective,
// that holds after dividing by w.
Matrix Projector::WorldToSlide() const {
    const float halfWidth = m_OrthographicSize * m_Aspect;
    const Matrix projection =
        m_Orthographic ? Matrix::Orthographic(-halfWidth, halfWidth, -m_OrthographicSize, m_OrthographicSize, m_Near, m_Far)
                       : Matrix::Perspective(m_FieldOfView, m_Aspect, m_Near, m_Far);
    // A projector looks along its forward axis, the projection matrix along -z.
    const Matrix turn = Matrix::Placement({}, {}, {1, 1, -1});
    const Matrix half = Matrix::Placement({0.5f, 0.5f, 0.5f}, {}, {0.5f, 0.5f, 0.5f});
    const Transform& transform = GetTransform();
    // Built from position and rotation alone, so the object's scale doesn't change the picture's
    // size or its near and far distances.
    return half * projection * turn * Matrix::Placement(transform.Position(), transform.Rotation()).Inverse();
}

const Class<Projector> Projector::s_Class("Projector", [](Builder<Projector>& c) {
    c.Base<Behaviour>();
    c.Field("Material", &Projector::m_Material, &Projector::SetMaterial);
    c.Field("IgnoredLayers", &Projector::m_IgnoredLayers, &Projector::SetIgnoredLayers);
    c.Field("Orthographic", &Projector::m_Orthographic, &Projector::SetOrthographic);
    c.Field("OrthographicSize", &Projector::m_OrthographicSize, &Projector::SetOrthographicSize);
    c.Saved("FieldOfView", &Projector::m_FieldOfView);
    c.Field("Aspect", &Projector::m_Aspect, &Projector::SetAspect);
    c.Field("Near", &Projector::m_Near, &Projector::SetNear);
    c.Field("Far", &Projector::m_Far, &Projector::SetFar);
});

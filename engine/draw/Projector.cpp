#include "engine/draw/Projector.h"

#include "engine/draw/CameraRender.h"
#include "engine/object/Transform.h"

void Projector::OnEnabled() { CameraRender::Add(*this); }
void Projector::OnDisabled() { CameraRender::Remove(*this); }

Matrix Projector::WorldToSlide() const {
    const float halfWidth = m_OrthographicSize * m_Aspect;
    const Matrix projection =
        m_Orthographic ? Matrix::Orthographic(-halfWidth, halfWidth, -m_OrthographicSize, m_OrthographicSize, m_Near, m_Far)
                       : Matrix::Perspective(m_FieldOfView, m_Aspect, m_Near, m_Far);
    // It looks along its forward axis, the projection along -z.
    const Matrix turn = Matrix::Placement({}, {}, {1, 1, -1});
    const Matrix half = Matrix::Placement({0.5f, 0.5f, 0.5f}, {}, {0.5f, 0.5f, 0.5f});
    const Transform& transform = GetTransform();
    return half * projection * turn * Matrix::Placement(transform.Position(), transform.Rotation()).Inverse();
}

const Class<Projector> Projector::s_Class("Projector", [](Builder<Projector>& c) {
    c.Base<Behaviour>();
    c.Saved("Material", &Projector::m_Material);
    c.Saved("IgnoreLayers", &Projector::m_IgnoredLayers);
    c.Saved("Orthographic", &Projector::m_Orthographic);
    c.Saved("OrthographicSize", &Projector::m_OrthographicSize);
    c.Saved("FieldOfView", &Projector::m_FieldOfView);
    c.Saved("AspectRatio", &Projector::m_Aspect);
    c.Saved("NearClipPlane", &Projector::m_Near);
    c.Saved("FarClipPlane", &Projector::m_Far);
    c.Property("material", &Projector::GetMaterial, &Projector::SetMaterial);
    c.Property("ignoreLayers", &Projector::IgnoredLayers, &Projector::SetIgnoredLayers);
    c.Property("orthographic", &Projector::IsOrthographic, &Projector::SetOrthographic);
    c.Property("orthographicSize", &Projector::OrthographicSize, &Projector::SetOrthographicSize);
    c.Property("aspectRatio", &Projector::Aspect, &Projector::SetAspect);
    c.Property("nearClipPlane", &Projector::Near, &Projector::SetNear);
    c.Property("farClipPlane", &Projector::Far, &Projector::SetFar);
});

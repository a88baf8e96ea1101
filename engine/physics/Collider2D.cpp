/*
 * Lists the enabled colliders for Physics2D; std::erase keeps the others in order, on which the
 * choice of the last enabled one relies.
 */
#include "engine/physics/Collider2D.h"

#include "engine/object/Class.h"

void Collider2D::OnEnabled() { s_Enabled.push_back(this); }
void Collider2D::OnDisabled() { std::erase(s_Enabled, this); }

const Class<Collider2D> Collider2D::s_Class("Collider2D", [](Builder<Collider2D>& c) {
    c.Base<Behaviour>();
    c.Field("Offset", &Collider2D::m_Offset, &Collider2D::Offset, &Collider2D::SetOffset);
});

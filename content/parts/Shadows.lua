-- Lets characters cast a shadow on all that is in the layer ShadowReceive. A scene has one of these, and scripts say who casts a shadow:
--
--     ShadowProjector.AddShadowCasterList(actor.SceneObject, true, true)
--
-- sun: the name of an object in the scene. Shadows fall in the direction in which it looks when the scene begins.
return function(sun)
    return Object "ShadowProjector" {
        Projector {Material = "shader/Shadow", Orthographic = true},
        ShadowProjector {m_LightObject = sun, boundsOffset = 0.6},  -- so that the end of a long shadow isn't cut off
    }
end

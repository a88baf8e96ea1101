-- Lets characters cast a shadow on all that stands in the layer ShadowReceive. A scene has one of these; for whom, scripts say:
--
--     ShadowProjector.AddShadowCasterList(actor.SceneObject, true, true)
--
-- The shadow falls as the sun looks, an object of the scene.
return function(sun)
    return Object "ShadowProjector" {
        Projector {Material = "shader/Shadow", Orthographic = true},
        ShadowProjector {m_LightObject = sun, boundsOffset = 0.6},  -- so that the end of a long shadow isn't cut off
    }
end

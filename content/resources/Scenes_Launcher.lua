-- The scene in which the program begins: the logo, then the update, which goes on in the scene "Scenes_Login".
return {
    Object "Launcher" {LogoManager {m_ResourceUpdate = "ResourceUpdate"}},
    Object "ResourceUpdate" {Active = false, ResourceUpdateModule},
    Object "Camera" {Camera {IsMain = true, Background = "#9fd4e8"}},
}

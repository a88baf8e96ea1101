-- The frame behind the wings of Cut_Screen, through which the player steps. Its sizes are in units of the user interface;
-- the client makes it a tenth larger.
return Object "Door_201" {
    Layer = "UI",
    Animation {Clips = {"Opening/Door_201"}, PlaysAutomatically = true},
    Object "Frame" {Layer = "UI", LocalPosition = {0, 0, 20}, MeshFilter {Mesh = "Frame"}, MeshRenderer {SharedMaterials = {"Picture"}}},
}

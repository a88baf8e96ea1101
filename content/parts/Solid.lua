-- A thing on the floor that nobody walks through and a finger can touch. yaw: which way it looks, in degrees. size: of its collider.
return function(name, mesh, x, z, yaw, size)
    return Object(name) {
        LocalPosition = {x, 0, z}, LocalRotation = {0, yaw, 0},
        require "parts/Model".Still(mesh), BoxCollider {Center = {0, size[2] / 2, 0}, Size = size},
    }
end

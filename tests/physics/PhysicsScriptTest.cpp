/*
 * Runs Lua snippets against the physics bindings and compares one joined string, so a single
 * assertion covers many results. Each snippet turns its values into text first, because
 * table.concat rejects booleans.
 */
#include "tests/script/ScriptFixture.h"

class PhysicsScripts : public ScriptFixture {};

TEST_F(PhysicsScripts, CastRaysAndBuildColliders) {
    // The surface facing the ray lies at 10 - 2 = 8, and being a trigger doesn't hide it. Reach 5
    // ends too early, and mask 2 holds only bit 1 while the ball is on layer 0, so both give nil.
    EXPECT_EQ(Run(R"(
        local ball = SceneObject.New("Ball")
        ball.Transform.Position = Vector3(0, 0, 10)
        local collider = ball:AddComponent("SphereCollider")
        collider.Radius = 2
        collider.IsTrigger = true
        local ray = Ray(Vector3.Zero, Vector3.Forward)
        local hit = Physics.Raycast(ray)
        local found = {hit.Object.Name, hit.Distance, hit.Point.z, hit.Target == collider,
                       Physics.Raycast(ray, 5) == nil, #Physics.RaycastAll(ray, 100, -1), Physics.Raycast(ray, 100, 2) == nil}
        for i = 1, #found do found[i] = tostring(found[i]) end
        return table.concat(found, " ")
    )"),
              "Ball 8 8 true true 1 true");
}

TEST_F(PhysicsScripts, AskForFlatAreasBodiesAndGround) {
    // The frame spans x from -2 to 2, hence the hit at -2. The impulse shows in the velocity at
    // once, 4 / 2 = 2. Without a navigation mesh the agent's calls return false, the path stays
    // empty and the remaining distance is infinite.
    EXPECT_EQ(Run(R"(
        local frame = SceneObject.New("Frame"):AddComponent("BoxCollider2D")
        frame.Size = Vector2(4, 2)
        local line = Physics2D.Linecast(Vector2(-10, 0), Vector2(10, 0), 1)
        local body = SceneObject.New("Body"):AddComponent("Rigidbody")
        body.Mass = 2
        body:AddForce(Vector3(4, 0, 0), ForceMode.Impulse)
        local agent = SceneObject.New("Agent"):AddComponent("NavMeshAgent")
        local path = NavMeshPath.New()
        local found = {line.Target.Name, line.Point.x, Physics2D.OverlapPoint(Vector2(1.5, 0.5), 1) == frame, body.Velocity.x,
                       agent.IsOnNavMesh, agent:SetDestination(Vector3.Zero), agent:CalculatePath(Vector3.Zero, path), #path.Corners,
                       agent.RemainingDistance, NavMesh.Sample(Vector3.Zero, 5) == nil}
        for i = 1, #found do found[i] = tostring(found[i]) end
        return table.concat(found, " ")
    )"),
              "Frame -2 true 2 false false false 0 inf true");
}

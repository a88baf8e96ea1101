/*
 * Simulates short-lived particles on the CPU and turns them into squares that face the camera.
 * Once a frame, OnLateFrame moves the living particles, then emits new ones along the path the
 * object took since the last frame, and only then carries out a pending stop. Play, Stop and the
 * enabling callbacks merely set flags and clocks that the next OnLateFrame acts on. WorldBounds
 * and Draw read the resulting m_Particles and bring them to the world through Placement, so either
 * space works for both.
 */
#include "engine/draw/ParticleSystem.h"

#include "engine/base/Random.h"
#include "engine/draw/Brush.h"
#include "engine/draw/Camera.h"
#include "engine/draw/EffectLook.h"
#include "engine/frame/Clock.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace {

constexpr int MostEver = 16000;        // with four vertices each, whose indices have 16 bits
constexpr float ShortestRound = 0.05f;
constexpr float LongestStep = 10;      // seconds; a longer pause counts as one of this length
constexpr float GravityOfEarth = 9.81f;

float Within(Vector2 range) { return Random::Float(range.x, range.y); }

}  // namespace

// During an emission this only cancels a stop that StopOnceSeen has left pending; the clock and
// the owed particles go on as they were. A new emission forgets the last origin, so it draws no
// line from the place where the object was before.
void ParticleSystem::Play() {
    m_IsLastFrame = false;
    if (std::exchange(m_Emits, true))
        return;
    m_IsFirstFrame = true;
    m_Time = m_Owed = 0;
    m_LastOrigin.reset();
}

void ParticleSystem::OnEnabled() {
    Renderer::OnEnabled();
    // m_HasBegun is cleared only when the object becomes inactive, so switching just the component
    // off and on doesn't start an ended emission again.
    if (!std::exchange(m_HasBegun, true) && m_PlaysAutomatically)
        Play();
}

void ParticleSystem::OnDisabled() {
    Renderer::OnDisabled();
    if (GetSceneObject().IsActiveInHierarchy())
        return;
    m_Particles.clear();
    // Must be read before m_Emits is cleared below, as Resume depends on it.
    m_EmittedBefore = m_Emits;
    m_HasBegun = m_Emits = false;
}

void ParticleSystem::Resume() {
    if (std::exchange(m_EmittedBefore, false))
        Play();
}

void ParticleSystem::OnLateFrame() {
    const float seconds = std::min(Clock::DeltaTime() * m_PlaybackSpeed, LongestStep);
    // Written this way round, the test also turns away NaN. Returning here keeps m_IsFirstFrame
    // and m_IsLastFrame for the next frame in which time passes, and keeps Emit from dividing by
    // zero.
    if (!(seconds > 0))
        return;
    // Moving comes first because new particles are already advanced by their age; the other order
    // would move them twice.
    Move(seconds);
    if (m_Emits)
        Emit(seconds);
    if (std::exchange(m_IsLastFrame, false))
        Stop();
    m_IsFirstFrame = false;
    m_LastOrigin = GetTransform().Position();
}

// Returns the acceleration by gravity in the space of the particles, in units a second squared.
Vector3 ParticleSystem::Fall() const {
    // Particles in the object's space get its scale later, through Placement. Those in world space
    // don't, so their fall is scaled here.
    const Vector3 down = Vector3::Up * (-GravityOfEarth * m_Gravity);
    return m_WorldSpace ? down * EffectLook::SizeOn(GetTransform()) : GetTransform().InverseTransformDirection(down);
}

void ParticleSystem::Move(float seconds) {
    const Vector3 faster = Fall() * seconds;
    for (Particle& particle : m_Particles) {
        particle.Age += seconds;
        // Velocity changes before position. With a fall of 9.81 and 0.1 seconds, a resting
        // particle reaches 0.981 units a second and drops 0.0981 units in this step.
        particle.Velocity += faster;
        particle.Position += particle.Velocity * seconds;
    }
    std::erase_if(m_Particles, [](const Particle& particle) { return !(particle.Age < particle.LifeTime); });
}

// Splits the frame where a round ends. With a round of 5 seconds, m_Time at 4.9 and a frame of
// 0.3, the steps are 0.1 and, if looping, 0.2 from the start of the next round. ShortestRound
// keeps a Duration of 0 from making steps of no length, which would never finish.
void ParticleSystem::Emit(float seconds) {
    const float round = std::max(m_Duration, ShortestRound);
    const Vector3 now = GetTransform().Position(), before = m_LastOrigin.value_or(now);
    for (float left = seconds; left > 0 && m_Emits;) {
        const float step = std::min(left, round - m_Time);
        // Emits along the way since the last frame, so that an emitter that flies leaves an even line behind it.
        const auto emit = [&](int count, float age) { Emit(count, age, Lerp(now, before, age / seconds)); };
        // The start of the step counts and its end doesn't, so a burst on the border of two steps
        // fires once. Its age is the time left in the frame after it: with 0.2 left, m_Time 0 and
        // a burst at 0.05, it is 0.15.
        for (const ParticleBurst& burst : m_Bursts)
            if (burst.Time >= m_Time && burst.Time < m_Time + step)
                emit(burst.Count, left - (burst.Time - m_Time));
        m_Owed = std::min(m_Owed + m_Rate * step, static_cast<float>(MostEver));
        // At a rate of 10, a first frame of 0.25 seconds owes 2.5 particles: one of age 0.15, one
        // of age 0.05, and 0.5 carried over. At a rate of 0 nothing is added to m_Owed, so the
        // infinite interval isn't used.
        for (const float interval = 1 / m_Rate; m_Owed >= 1; m_Owed -= 1)
            emit(1, Math::Clamp(left - step + (m_Owed - 1) * interval, 0.0f, seconds));
        left -= step;
        m_Time += step;
        if (m_Time >= round) {
            m_Time = 0;
            m_Emits = m_Loop;
        }
    }
}

// Emits particles that already have this age. With m_WorldSpace, they come from `origin`, where the object was at that time.
void ParticleSystem::Emit(int count, float age, const Vector3& origin) {
    // Negative when more particles live than the limit now allows; the loop then doesn't run. With
    // 995 of 1000 alive, a burst of 10 yields 5.
    count = std::min(count, std::clamp(m_MaxParticles, 0, MostEver) - ParticleCount());
    Matrix placement = GetTransform().LocalToWorld();
    placement.m[12] = origin.x, placement.m[13] = origin.y, placement.m[14] = origin.z;
    for (; count > 0; --count) {
        Particle particle = MakeParticle();
        if (m_WorldSpace) {
            particle.Position = placement.Point(particle.Position);
            particle.Velocity = placement.Vector(particle.Velocity);
        }
        particle.Age = age;
        particle.Position += particle.Velocity * age;
        // Keeps LifeTime above Age for each stored particle, as Move does too, so Draw can divide
        // by LifeTime.
        if (age < particle.LifeTime)
            m_Particles.push_back(particle);
    }
}

ParticleSystem::Particle ParticleSystem::MakeParticle() const {
    Vector3 place, direction = Vector3::Forward;
    switch (m_Shape) {
    case EmitterShape::Sphere:
        place = Random::InsideUnitSphere() * 0.5f;
        direction = place.Normalized();
        break;
    case EmitterShape::Cone: {
        const Vector3 onDisc = Random::InsideUnitCircle();
        // The tilt grows from the middle of the disc to its edge: at 25 degrees, a particle
        // halfway out flies at about 13. The limit of 89 stays clear of 90, where the tangent has
        // no bound.
        const float spread = std::tan(Math::Clamp(m_Angle, 0.0f, 89.0f) * Math::DegreesToRadians);
        place = onDisc * 0.5f;
        direction = (onDisc * spread + Vector3::Forward).Normalized();
        break;
    }
    case EmitterShape::Box: {
        const float x = Random::Float(-0.5f, 0.5f), y = Random::Float(-0.5f, 0.5f);
        place = {x, y, Random::Float(-0.5f, 0.5f)};
        break;
    }
    }
    return {.Position = Scale(place, m_ShapeSize),
            .Velocity = direction * Within(m_Speed),
            .Age = 0,
            .LifeTime = Within(m_LifeTime),
            .Size = Within(m_Size)};
}

// From the space of the particles to the world.
Matrix ParticleSystem::Placement() const { return m_WorldSpace ? Matrix{} : GetTransform().LocalToWorld(); }

Bounds ParticleSystem::WorldBounds() const {
    if (m_Particles.empty())
        return {GetTransform().Position(), {}};
    const Vector3 first = m_Particles.front().Position;
    Vector3 low = first, high = first;
    float largest = 0;
    for (const auto& [position, velocity, age, lifeTime, size] : m_Particles) {
        low = {std::min(low.x, position.x), std::min(low.y, position.y), std::min(low.z, position.z)};
        high = {std::max(high.x, position.x), std::max(high.y, position.y), std::max(high.z, position.z)};
        largest = std::max(largest, size);
    }
    Bounds bounds = Bounds::FromCorners(low, high).Transformed(Placement());
    // Starts at 1, so keys below 1 don't shrink the margin. The margin is needed because positions
    // are only the middles of the squares.
    float growth = 1;
    for (const CurveKey& key : m_SizeOverLife.Keys())
        growth = std::max(growth, key.Value);
    bounds.Extents += Vector3::One * (largest * growth * EffectLook::SizeOn(GetTransform()));
    return bounds;
}

void ParticleSystem::Draw(Brush& brush) {
    if (m_Particles.empty())
        return;
    const Matrix view = brush.GetCamera().View(), placement = Placement();
    // The first two rows of the view matrix are the camera's right and up axes in the world, so
    // all squares lie parallel to the picture.
    const Vector3 right{view(0, 0), view(0, 1), view(0, 2)}, up{view(1, 0), view(1, 1), view(1, 2)};
    const float scale = EffectLook::SizeOn(GetTransform());
    std::vector<Vertex> vertices(m_Particles.size() * 4);
    std::vector<std::uint16_t> triangles;
    triangles.reserve(m_Particles.size() * 6);
    Vertex* corner = vertices.data();
    for (const Particle& particle : m_Particles) {
        const float life = particle.Age / particle.LifeTime;
        const float half = particle.Size * m_SizeOverLife.Evaluate(life) * scale / 2;
        const Color32 color = EffectLook::At(m_Colors, life);
        const Vector3 middle = placement.Point(particle.Position);
        // Fits 16 bits because Emit holds the count to MostEver: the last of 16000 particles
        // starts at 63996 and ends at 63999.
        const auto first = static_cast<std::uint16_t>(corner - vertices.data());
        for (const Vector2 uv : {Vector2{0, 0}, {0, 1}, {1, 1}, {1, 0}}) {
            // Maps 0 to 1 onto -half to half, going lower left, upper left, upper right, lower
            // right: clockwise for the camera.
            corner->Position = middle + right * ((uv.x * 2 - 1) * half) + up * ((uv.y * 2 - 1) * half);
            corner->Color = color;
            corner->Uv[0] = uv;
            ++corner;
        }
        for (const int index : {0, 1, 2, 2, 3, 0})
            triangles.push_back(static_cast<std::uint16_t>(first + index));
    }
    brush.DrawTriangles(vertices, triangles);
}

// Only settings are registered as Saved. Living particles, clocks and emission flags aren't, and
// PlaybackSpeed is just a property.
const Class<ParticleSystem> ParticleSystem::s_Class("ParticleSystem", [](Builder<ParticleSystem>& c) {
    c.Base<Renderer>();
    c.LateOrder(1000);  // after everything that moves the object
    c.Saved("Duration", &ParticleSystem::m_Duration);
    c.Saved("Loop", &ParticleSystem::m_Loop);
    c.Saved("PlaysAutomatically", &ParticleSystem::m_PlaysAutomatically);
    c.Saved("WorldSpace", &ParticleSystem::m_WorldSpace);
    c.Saved("MaxParticles", &ParticleSystem::m_MaxParticles);
    c.Saved("Rate", &ParticleSystem::m_Rate);
    c.Saved("Bursts", &ParticleSystem::m_Bursts);
    c.Saved("Shape", &ParticleSystem::m_Shape);
    c.Saved("ShapeSize", &ParticleSystem::m_ShapeSize);
    c.Saved("Angle", &ParticleSystem::m_Angle);
    c.Saved("LifeTime", &ParticleSystem::m_LifeTime);  // in seconds
    c.Saved("Speed", &ParticleSystem::m_Speed);
    c.Saved("Size", &ParticleSystem::m_Size);  // the length of a particle's edges, in units
    // A factor for the size: the curve's time goes from 0 to 1 over a particle's life.
    c.Saved("SizeOverLife", &ParticleSystem::m_SizeOverLife);
    c.Saved("Colors", &ParticleSystem::m_Colors);
    c.Saved("Gravity", &ParticleSystem::m_Gravity);
    c.Function("Play", &ParticleSystem::Play);
    c.Function("Stop", &ParticleSystem::Stop);
    c.Property("IsEmitting", &ParticleSystem::IsEmitting);
    c.Property("ParticleCount", &ParticleSystem::ParticleCount);
    c.Property("PlaybackSpeed", &ParticleSystem::PlaybackSpeed, &ParticleSystem::SetPlaybackSpeed);
});
const Class<ParticleBurst> ParticleBurst::s_Class("ParticleBurst", [](Builder<ParticleBurst>& c) {
    c.Saved("Time", &ParticleBurst::Time);
    c.Saved("Count", &ParticleBurst::Count);
});
const Class<EmitterShape> s_ShapeClass("EmitterShape");

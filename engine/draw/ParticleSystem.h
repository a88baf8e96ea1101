#pragma once

#include "engine/draw/Renderer.h"
#include "engine/math/Curve.h"

#include <optional>
#include <vector>

// Where particles begin, and which way they fly.
enum class EmitterShape : int {
    Sphere = 0,  // anywhere in a ball, away from its middle
    Cone = 1,    // on a disc, forward, spread by an angle
    Box = 2,     // anywhere in a box, forward
};

// A number of particles that are emitted at once.
struct ParticleBurst {
    float Time = 0;  // in seconds, since the emission or its latest loop began
    int Count = 10;

private:
    static const Class<ParticleBurst> s_Class;
};

// Many small pictures that face the camera and live for a moment: sparks, smoke, pollen. What they look like is up to the
// material; everything grows with the object.
//
// Pairs such as Speed are the ends of a range, from which each particle gets a value of its own. On a canvas, lengths
// are in the canvas's units: use a Size such as 20 there, and not 0.2.
//
// Particles move with game time, whether they are in view or not. They vanish when the object becomes inactive; while
// only the component is disabled, they stand still and aren't drawn.
class ParticleSystem : public Renderer {
public:
    // Starts the emission from its beginning, while older particles live on. Does nothing during an emission.
    void Play();
    // Emits no more. Living particles run out.
    void Stop() { m_Emits = m_EmittedBefore = false; }
    // Like Stop, but an emission that has begun since the last frame still emits for one frame. Else, an effect that is
    // shorter than a slow frame would never be seen.
    void StopOnceSeen() {
        m_Emits = m_IsLastFrame = m_Emits && m_IsFirstFrame;
        m_EmittedBefore = false;
    }
    // Starts the emission again if there was one when the object became inactive.
    void Resume();
    bool IsEmitting() const { return m_Emits && !m_IsLastFrame; }  // false once the emission has ended, even while particles live
    int ParticleCount() const { return static_cast<int>(m_Particles.size()); }

    // A factor for the speed of everything. At 0 it all stands still, but the emission doesn't count as stopped.
    float PlaybackSpeed() const { return m_PlaybackSpeed; }
    void SetPlaybackSpeed(float speed) { m_PlaybackSpeed = speed; }

    Bounds WorldBounds() const override;

    void OnEnabled() override;
    void OnDisabled() override;
    void OnLateFrame() override;

protected:
    void Draw(Brush& brush) override;

private:
    static const Class<ParticleSystem> s_Class;

    // Position and velocity are in world space with m_WorldSpace, else in the object's space.
    struct Particle {
        Vector3 Position, Velocity;
        float Age, LifeTime, Size;
    };

    void Move(float seconds);
    void Emit(float seconds);
    void Emit(int count, float age, const Vector3& origin);
    Particle MakeParticle() const;
    Vector3 Fall() const;
    Matrix Placement() const;

    float m_Duration = 5;  // seconds until the emission ends or, with Loop, begins anew
    bool m_Loop = true;
    bool m_PlaysAutomatically = true;     // begins to emit when the object becomes active; false: Play begins it
    bool m_WorldSpace = false;            // particles stay behind when the object moves
    int m_MaxParticles = 1000;            // no more are emitted while so many live; 16000 at most
    float m_Rate = 10;                    // particles a second
    std::vector<ParticleBurst> m_Bursts;  // emitted in addition to the Rate
    EmitterShape m_Shape = EmitterShape::Cone;
    Vector3 m_ShapeSize{1, 1, 1};  // the diameter of the ball or disc, or the edges of the box
    float m_Angle = 25;            // how far a Cone spreads to each side, in degrees: up to 89
    Vector2 m_LifeTime{1, 1};
    Vector2 m_Speed{1, 1};  // in units a second
    Vector2 m_Size{0.2f, 0.2f};
    Curve m_SizeOverLife{{{0, 1}, {1, 1}}};
    std::vector<Color> m_Colors;    // over a particle's life, spread evenly
    float m_Gravity = 0;            // 1: falls as things do, less than 0: rises

    std::vector<Particle> m_Particles;  // those that were emitted in earlier frames first
    bool m_HasBegun = false;
    bool m_Emits = false;
    bool m_EmittedBefore = false;  // there was an emission when the object became inactive
    bool m_IsFirstFrame = false, m_IsLastFrame = false;  // of the emission
    float m_Time = 0;                   // since the emission, or its latest round, began
    float m_Owed = 0;                   // part of the next particle that the rate has brought so far
    float m_PlaybackSpeed = 1;
    std::optional<Vector3> m_LastOrigin;
};

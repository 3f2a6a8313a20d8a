#pragma once

#include <vector>

#include "platform/effects/gradient.h"
#include "platform/effects/renderer.h"
#include "platform/scene/handle.h"

namespace Platform {

// A fixed colour, or a random one between two.
struct ColorRange {
  Color First;
  Color Second;

  ColorRange() = default;
  ColorRange(const Color& color) : First(color), Second(color) {}
  ColorRange(const Color& first, const Color& second) : First(first), Second(second) {}
  bool operator==(const ColorRange&) const = default;

  void Describe(Fields& fields);
};

struct Particle {
  Vector3 Position = {};  // in the world
  Vector3 Velocity = {};
  Platform::Color Color = {};
  float Lifetime = 0;   // in seconds
  float Remaining = 0;  // in seconds; at 0 or less the particle disappears
};

// Emits particles for its duration, and ends when the last one has disappeared. Particles fly in
// random directions, or to the target if there is one, which they reach at the end of their lives.
// A `ParticleGraphic` on the same object draws them on its canvas.
class ParticleSystem : public Renderer {
 public:
  void Play();
  // Existing particles fly on.
  void Stop() { _isEmitting = false; }
  void Clear() { _particles.clear(); }
  // Returns true as long as it emits or any particle exists.
  bool IsPlaying() const { return _isEmitting || !_particles.empty(); }

  // Between this component's update and the end of the frame, other code is allowed to change the
  // particles.
  std::vector<Particle>& Particles() { return _particles; }
  // Returns the particle's colour at its current age.
  Color ColorOf(const Particle& particle) const;

  void SetMaxParticles(int count) { _maxParticles = count; }
  float Duration() const { return _duration; }
  void SetDuration(float seconds) { _duration = seconds; }
  const ColorRange& StartColor() const { return _startColor; }
  void SetStartColor(const ColorRange& color) { _startColor = color; }
  void SetColorOverLifetime(Gradient colors) { _colorOverLifetime = std::move(colors); }
  // While emission is off, the system plays without new particles.
  bool HasEmission() const { return _hasEmission; }
  void SetEmission(bool isOn) { _hasEmission = isOn; }
  void SetTarget(Platform::Transform* target) { _target = target; }

  void Draw(Drawing& drawing) const override;
  void DrawParticles(Drawing& drawing, const Platform::Material* material, const Color& tint,
                     const ColorChange& change) const;
  void Describe(Fields& fields) override;
  void OnEnabled() override;
  void OnUpdate() override;
  void OnDisabled() override;

 private:
  void Emit(float seconds);
  void Add();
  void Move(float seconds);

  float _duration = 1;
  bool _isLooping = false;
  bool _playsWhenEnabled = true;
  int _maxParticles = 100;
  int _burst = 0;    // particles at the start
  float _rate = 10;  // particles per second
  float _lifetime = 1;
  float _speed = 1;
  float _size = 10;
  bool _hasEmission = true;
  ColorRange _startColor;
  Gradient _colorOverLifetime;
  Handle<Platform::Transform> _target;

  std::vector<Particle> _particles;
  float _time = 0;
  int _emitted = 0;  // number of particles due since the loop began, even if emission was off
  bool _isEmitting = false;
};

}  // namespace Platform

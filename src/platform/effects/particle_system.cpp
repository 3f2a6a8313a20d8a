/*
 * Simulates particles in the world and draws them as pictures or dots. On each update, Move first
 * advances the existing particles and removes the expired ones, then Emit adds those that have
 * become due, so a new particle first moves one update later. At the end of the duration, Emit
 * begins another loop or stops, and the remaining particles live on. Draw and ParticleGraphic
 * share DrawParticles, which doesn't change the particles.
 */
#include "platform/effects/particle_system.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "platform/device/host.h"
#include "platform/effects/particle_graphic.h"
#include "platform/effects/texture.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/picture/drawing.h"
#include "platform/scene/transform.h"

namespace Platform {
namespace {

const Registered<ParticleSystem> registered;

}  // namespace

void ColorRange::Describe(Fields& fields) {
  fields(FIELDS(First, Second));
}

void ParticleSystem::Describe(Fields& fields) {
  Renderer::Describe(fields);
  fields(FIELDS(_duration, _isLooping, _playsWhenEnabled, _maxParticles, _burst, _rate, _lifetime,
                _speed, _size, _hasEmission, _startColor, _colorOverLifetime));
  fields.Optional(FIELDS(_target));
  fields.Call("Play", &ParticleSystem::Play);
  fields.Call("Stop", &ParticleSystem::Stop);
  fields.Call("Clear", &ParticleSystem::Clear);
}

void ParticleSystem::OnEnabled() {
  if (_playsWhenEnabled) Play();
}

void ParticleSystem::OnDisabled() {
  // Unlike Stop, this also removes the existing particles at once.
  _isEmitting = false;
  _particles.clear();
}

void ParticleSystem::Play() {
  // A system that is emitting isn't restarted. After Stop, a new loop begins with its burst,
  // beside any particles that are left.
  if (_isEmitting) return;
  _isEmitting = true;
  _time = 0;
  _emitted = 0;
}

void ParticleSystem::OnUpdate() {
  if (!IsPlaying()) return;
  const float seconds = Runtime::Current().Time().DeltaTime;
  Move(seconds);
  if (_isEmitting) Emit(seconds);
}

void ParticleSystem::Move(float seconds) {
  const Platform::Transform* const target = _target.Get();
  const Vector3 end = target ? target->Position() : Vector3();
  for (Particle& particle : _particles) {
    if (target) {
      // Covers the same share of the way as of the remaining life, so that even a moving target is
      // reached in time: with 0.5 seconds left, a step of 0.1 covers a fifth.
      const float part = particle.Remaining > seconds ? seconds / particle.Remaining : 1;
      particle.Position = Lerp(particle.Position, end, part);
    } else {
      particle.Position += particle.Velocity * seconds;
    }
    particle.Remaining -= seconds;
  }
  // The negated test also removes a particle whose remaining time is NaN.
  std::erase_if(_particles, [](const Particle& particle) { return !(particle.Remaining > 0); });
}

void ParticleSystem::Emit(float seconds) {
  _time += seconds;
  // This is the total since the loop began, so fractions aren't lost between updates: with a burst
  // of 5 and a rate of 10, 7.5 are due after 0.25 seconds, which gives 7 particles.
  const double due = _burst + static_cast<double>(_rate) * std::min(_time, _duration);
  const int count = static_cast<int>(std::clamp(due, 0.0, 1e6));
  for (; _emitted < count; ++_emitted) {
    // Particles that are left out here still count as emitted, so they aren't made up for later.
    if (_hasEmission && static_cast<int>(_particles.size()) < _maxParticles) Add();
  }
  if (!(_time >= _duration)) return;
  _isEmitting = _isLooping;
  _time = 0;
  _emitted = 0;
}

void ParticleSystem::Add() {
  Random& random = Host::Current().Random();
  const float angle = random.Range(0.0F, 2 * std::numbers::pi_v<float>);
  const Color color = Lerp(_startColor.First, _startColor.Second, random.Range(0.0F, 1.0F));
  _particles.push_back({.Position = Transform().Position(),
                        .Velocity = Vector3(std::cos(angle), std::sin(angle)) * _speed,
                        .Color = color,
                        .Lifetime = _lifetime,
                        .Remaining = _lifetime});
}

void ParticleSystem::Draw(Drawing& drawing) const {
  const ParticleGraphic* const onCanvas = Object().Get<ParticleGraphic>();
  // An active graphic draws the same particles on its canvas, and they would appear twice.
  if (onCanvas && onCanvas->IsActiveAndEnabled()) return;
  DrawParticles(drawing, SharedMaterial().get(), {}, Change());
}

// Draws each particle with the material's picture, or as a dot.
void ParticleSystem::DrawParticles(Drawing& drawing, const Platform::Material* material,
                                   const Color& tint, const ColorChange& change) const {
  drawing.EnterWorld();
  const std::shared_ptr<Texture> texture = material ? material->MainTexture() : nullptr;
  for (const Particle& particle : _particles) {
    const Vector2 corner = particle.Position.Flat() - Vector2{_size, _size} / 2;
    const Rect area{corner.X, corner.Y, _size, _size};
    const Color color = ColorOf(particle) * tint;
    if (texture && texture->Width() > 0) {
      drawing.Add({.Area = area,
                   .Texture = texture,
                   .Part = Sprite(texture).Part(),
                   .Tint = color,
                   .Change = change});
      continue;
    }
    // A picture is added along with its change, but for a dot the change is applied here. The
    // radius of half the size makes the square round.
    const Color shown = change.Apply(color);
    const Color solid{shown.R, shown.G, shown.B, 1};
    drawing.Add(Drawing::Box{
        .Area = area, .Top = solid, .Bottom = solid, .Radius = _size / 2, .Alpha = color.A});
  }
}

Color ParticleSystem::ColorOf(const Particle& particle) const {
  // The age runs from 0 to 1. Without a lifetime it is 1, which avoids a division by 0.
  const float age = particle.Lifetime > 0 ? 1 - particle.Remaining / particle.Lifetime : 1;
  return particle.Color * _colorOverLifetime.Evaluate(age);
}

}  // namespace Platform

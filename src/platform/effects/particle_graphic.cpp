/*
 * Passes the particles of the same object to the canvas drawing, with the graphic's colour and
 * colour change.
 */
#include "platform/effects/particle_graphic.h"

#include "platform/effects/particle_system.h"
#include "platform/fields/class_info.h"

namespace Platform {
namespace {

const Registered<ParticleGraphic> registered;

}  // namespace

void ParticleGraphic::Draw(Drawing& drawing) const {
  const ParticleSystem* const particles = Object().Get<ParticleSystem>();
  if (!particles) return;
  // The graphic's own material comes first; if the system has none either, null is passed on.
  const Platform::Material* const material =
      Material() ? Material().get() : particles->SharedMaterial().get();
  particles->DrawParticles(drawing, material, DrawnColor(), ColorChange().With(material));
}

}  // namespace Platform

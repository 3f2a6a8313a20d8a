/*
 * Gives components short ways to reach the game's services. The locator is looked up through the
 * game master on each call and not stored, so a restart can't leave an old pointer here. Send,
 * Open, Toast and PlaySound check for it and do nothing when it is missing, while Services throws.
 */
#include "app/contract/scene_object.h"

#include "app/contract/audio.h"
#include "app/contract/game_master.h"
#include "app/contract/service_locator.h"
#include "base/missing_reference.h"

namespace Brannick {

IGameMaster* SceneObject::GameMaster() {
  return IGameMaster::FindGameMaster();
}

Brannick::ServiceLocator* SceneObject::ServiceLocator() {
  const IGameMaster* const gameMaster = GameMaster();
  return gameMaster ? gameMaster->ServiceLocator() : nullptr;
}

Reply SceneObject::Send(Net::RequestPointer request) const {
  const auto* const services = ServiceLocator();
  // Passing the liveness ties the request to this component; without services the caller gets an
  // empty Reply.
  return services ? Brannick::Send(*services, Liveness(), std::move(request)) : Reply();
}

Brannick::ServiceLocator& SceneObject::Services() {
  if (auto* const services = ServiceLocator()) return *services;
  throw Base::MissingReference("ServiceLocator");
}

void SceneObject::Open(PanelOpening opening, PanelOptions options) const {
  const auto* const services = ServiceLocator();
  if (!services || !services->PanelsManager()) return;
  services->PanelsManager()->Open(std::move(opening), std::move(options));
}

void SceneObject::Toast(std::string_view tag) const {
  const auto* const services = ServiceLocator();
  if (services && services->PanelsManager()) services->PanelsManager()->Toast(tag);
}

void SceneObject::PlaySound(std::string_view sound) const {
  const auto* const services = ServiceLocator();
  // An empty name means no sound.
  if (!services || !services->AudioManager() || sound.empty()) return;
  services->AudioManager()->PlaySound(AudioResource(std::string(sound)), this);
}

}  // namespace Brannick

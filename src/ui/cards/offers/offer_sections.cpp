#include "ui/cards/offers/offer_sections.h"

#include <algorithm>
#include <iterator>

#include "app/contract/panel_behaviour.h"
#include "app/contract/service_locator.h"
#include "base/format.h"
#include "data/root/data_root.h"
#include "data/root/projected_server_time.h"
#include "data/tables/player/social_and_shop.h"
#include "data/tables/static/offers.h"
#include "framework/core/engine/ostrel_image.h"
#include "framework/core/threading/coroutine_runner.h"
#include "model/actions/offer_actions.h"
#include "model/events/events.h"
#include "model/offers/offer_templates.h"
#include "model/offers/offers.h"
#include "model/player/current_player_services.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/layout.h"
#include "platform/ui/rect_transform.h"
#include "services/log/glog.h"
#include "services/log/logs_composer.h"
#include "ui/cards/offers/offer_animations.h"
#include "ui/toolkit/assets/show_file.h"
#include "ui/toolkit/labels/generic_timer_behaviour.h"
#include "ui/toolkit/screen/follow_tables.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<OffersSectionBehaviour, TypeBasedOffersSectionBehaviour,
                           ChainedOffersSectionBehaviour, ExpandableChainedOffersSectionBehaviour,
                           EventOffersSectionBehaviour, UpdateOffersOnPanelOpenedBehaviour>
    registered;

Model::PlayerOffersCache& PlayerOffers() {
  return SceneObject::Services().DataRoot()->PlayerOffersCache();
}

Model::ITimestampProvider* ServerClock() {
  return SceneObject::Services().ProjectedServerTime();
}

}  // namespace

void OffersSectionBehaviour::CustomAwake() {
  SceneObject::CustomAwake();
  if (AutoInit()) Initialize();
}

void OffersSectionBehaviour::Initialize() {
  if (std::exchange(_initialized, true)) return;
  FollowTables<Tables::StaticOffers, Tables::PlayerOfferRef>(
      *this, &OffersSectionBehaviour::OnDataUpdated, true);
}

void OffersSectionBehaviour::CustomOnEnable() {
  SceneObject::CustomOnEnable();
  if (_initialized && _autoUpdate) Setup();
}

void OffersSectionBehaviour::OnDataUpdated(const Data::DataUpdatedEventArgs& args) {
  const bool isPlayerUpdated = args.WasTypeUpdated<Tables::PlayerOfferRef>();
  LogsComposer::AddToBatch(
      LogsComposer::LogsBatchName::NeverLoadingOffers,
      Base::Format("static data updated: {0}, gameplay data updated: {1}",
                   args.WasTypeUpdated<Tables::StaticOffers>(), isPlayerUpdated),
      "DATA_UPDATE");
  if (isPlayerUpdated && _autoUpdate) Setup();
}

void OffersSectionBehaviour::Setup(Offers offers) {
  Initialize();
  const int32_t limit = Limit();
  if (limit > 0 && offers.size() > static_cast<size_t>(limit)) offers.resize(limit);
  _currentOffers = std::move(offers);
  ScheduleUpdateAtFirstExpiry();
  _isSectionActive = UpdateSectionActiveStatus(_currentOffers);
  if (_sectionActiveSwitch) _sectionActiveSwitch->SetState(_isSectionActive);
  _grid->Setup(_currentOffers);
}

void OffersSectionBehaviour::Cleanup() {
  _grid->Clear();
}

// Schedules an update for the time at which the first offer expires. If the offer still exists
// then, schedules another update one second later, because the player can buy the offer until then.
void OffersSectionBehaviour::ScheduleUpdateAtFirstExpiry() {
  std::exchange(_refresh, {}).Stop();
  const auto end = Model::PlayerOffersCache::TryGetPremierExpireTs(_currentOffers, ServerClock());
  const int64_t now = ServerClock()->GetTimeSeconds();
  const bool isLastSecond = end && now >= *end;
  if (_timer && (!end || isLastSecond)) _timer->HideTimer();
  if (!end) return;
  if (isLastSecond) {
    GLog::Info(Base::Format("neglecting updating offers: update timestamp is old: {0} (now: {1}",
                            *end, now));
  } else if (_timer) {
    return _timer->SetTimer(static_cast<double>(*end), {this, &OffersSectionBehaviour::UpdateData});
  }
  _refresh = Services().CoroutineRunner()->ScheduleWithTimestamp(
      [this] { UpdateData(); }, isLastSecond ? *end + 1 : *end, ServerClock(), this);
}

void OffersSectionBehaviour::UpdateData() {
  if (!_autoUpdate) return;
  Setup();
  if (std::exchange(_isWaitingForResponse, true)) return;
  Services().CurrentPlayer()->PlayerOffersActions().UpdateOffers(
      {this, [this] { _isWaitingForResponse = false; }});
}

bool OffersSectionBehaviour::IsSectionActive() {
  return _autoUpdate ? UpdateSectionActiveStatus(GetOffers()) : _isSectionActive;
}

bool OffersSectionBehaviour::UpdateSectionActiveStatus(const Offers& offers) {
  return std::ranges::any_of(offers, [](const auto& offer) { return offer->CanBeBought(); });
}

void OffersSectionBehaviour::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_grid, _limit));
  fields.Optional(FIELDS(_timer, _sectionActiveSwitch));
}

OffersSectionBehaviour::Offers TypeBasedOffersSectionBehaviour::GetOffers() {
  if (_types.empty()) {
    GLog::Warning(Base::Format("You must define supported offer types for section, Object: {0}",
                               Object().Name()));
  }
  Offers offers;
  for (const Tables::OfferType type : _types)
    std::ranges::copy(PlayerOffers().GetOffers(type, ServerClock()), std::back_inserter(offers));
  switch (_chainHandlingMode) {
    case ChainHandlingMode::SkipAll:
      return Model::OfferSectionsCache::FilterAllChainOffers(offers);
    case ChainHandlingMode::ShowFirst:
      return Model::OfferSectionsCache::FilterNonInitialChainOffers(offers);
    default:
      return offers;
  }
}

bool TypeBasedOffersSectionBehaviour::UpdateSectionActiveStatus(const Offers&) {
  return std::ranges::any_of(_types, [](Tables::OfferType type) {
    return PlayerOffers().IsOfferTypeActive(type, nullptr);
  });
}

void TypeBasedOffersSectionBehaviour::Describe(Platform::Fields& fields) {
  OffersSectionBehaviour::Describe(fields);
  fields(FIELDS(_chainHandlingMode, _types));
}

OffersSectionBehaviour::Offers ChainedOffersSectionBehaviour::GetOffers() {
  if (_chainId != 0) return PlayerOffers().GetOffersChain(_chainId, ServerClock());
  GLog::Warning(
      Base::Format("Section must be initialized with chainId, Object: {0}", Object().Name()));
  return {};
}

// Returns true if any offer of the chain can be bought, even if a collapsed chain hides this offer.
bool ChainedOffersSectionBehaviour::UpdateSectionActiveStatus(const Offers& offers) {
  return OffersSectionBehaviour::UpdateSectionActiveStatus(offers) ||
         (_chainId != 0 && OffersSectionBehaviour::UpdateSectionActiveStatus(GetOffers()));
}

OffersSectionAnimationHelper* ChainedOffersSectionBehaviour::AnimationHelper() const {
  return _animationHelper.Get();
}

void ChainedOffersSectionBehaviour::Setup(const Model::OfferSectionData& section) {
  _chainId = section.Data().ChainId();
  SetupGraphics(section);
  Setup();
}

// Without offers, the section keeps its chain id, since the chain may come back.
void ChainedOffersSectionBehaviour::Setup(Offers offers) {
  for (const auto& offer : offers) {
    const uint32_t chainId = offer->Template()->Data().ChainId();
    if (chainId == 0) continue;
    _chainId = chainId;
    SetupGraphics(*Services().DataRoot()->OfferSectionsCache().GetOrDefault(_chainId, true));
    break;
  }
  if (auto* const spawner = Grid().Object().GetInChildren<TemplateSpawnerHelper>(true)) {
    const Platform::SceneEvent<TemplateSpawnerHelper*>::Listener listener(
        this, &ChainedOffersSectionBehaviour::OnAllOffersSpawned);
    spawner->OnAllSpawnedEvent.Remove(listener);
    spawner->OnAllSpawnedEvent.Add(listener);
  }
  OffersSectionBehaviour::Setup(std::move(offers));
}

void ChainedOffersSectionBehaviour::SetupGraphics(const Model::OfferSectionData& section) const {
  if (_finalImage) ShowFile(*_finalImage, section.Data().FinalImageFile());
  if (_headerImage) ShowFile(*_headerImage, section.Data().HeaderFile());
}

void ChainedOffersSectionBehaviour::OnAllOffersSpawned(TemplateSpawnerHelper* spawner) {
  OfferSlots slots = SpawnedOfferSlots(spawner);
  if (slots.empty()) return;
  _spawnedOffers = std::move(slots);
  if (_animationHelper) _animationHelper->Setup(_spawnedOffers, IsShownActive());
  AllOffersSpawnedEvent.Invoke(Ostrel::Core::GenericEventArgs<OfferSlots>(_spawnedOffers));
}

void ChainedOffersSectionBehaviour::Describe(Platform::Fields& fields) {
  OffersSectionBehaviour::Describe(fields);
  fields(FIELDS(_autoInit, _chainId));
  fields.Optional(FIELDS(_animationHelper, _finalImage, _headerImage));
  fields.Call("OnAllOffersSpawned", &ChainedOffersSectionBehaviour::OnAllOffersSpawned);
}

void ExpandableChainedOffersSectionBehaviour::Setup(Offers offers) {
  const auto waits = [this](const auto& offer) {
    return offer->Template()->Data().DisplayPrio() <= _offerPriorityThreshold;
  };
  // After a purchase, the chain is shown again with the same offers, and without updates. If a
  // collapsed chain would hide some of these offers, the chain was expanded before and stays
  // expanded.
  _expanded |= !AutoUpdate() && std::ranges::any_of(offers, waits);
  if (_expandedSwitch) _expandedSwitch->SetState(_expanded);
  if (!_expanded) std::erase_if(offers, waits);
  ChainedOffersSectionBehaviour::Setup(std::move(offers));
}

void ExpandableChainedOffersSectionBehaviour::ExpandOffers() {
  _expanded = true;
  Cleanup();
  Setup();
  if (AnimationHelper()) AnimationHelper()->PlayReopenOffersAnimation();
}

void ExpandableChainedOffersSectionBehaviour::RebuildLayout() {
  if (_offersLayout) Platform::Layout::Current().MarkDirty(*_offersLayout);
}

void ExpandableChainedOffersSectionBehaviour::Describe(Platform::Fields& fields) {
  ChainedOffersSectionBehaviour::Describe(fields);
  fields(FIELDS(_offerPriorityThreshold, _expandedLimit));
  fields.Optional(FIELDS(_expandedSwitch, _offersLayout));
  fields.Press("ExpandOffers", &ExpandableChainedOffersSectionBehaviour::ExpandOffers);
  fields.Call("RebuildLayout", &ExpandableChainedOffersSectionBehaviour::RebuildLayout);
}

void EventOffersSectionBehaviour::Setup(std::shared_ptr<Model::PlayerEvent> playerEvent,
                                        bool isCompact) {
  _playerEvent = std::move(playerEvent);
  _compact = isCompact;
  Setup();
}

OffersSectionBehaviour::Offers EventOffersSectionBehaviour::GetOffers() {
  if (!_playerEvent) return {};
  return Model::OfferSectionsCache::FilterNonInitialChainOffers(
      PlayerOffers().GetOffers(*_playerEvent, ServerClock()));
}

void EventOffersSectionBehaviour::Describe(Platform::Fields& fields) {
  OffersSectionBehaviour::Describe(fields);
  fields(FIELDS(_compactLimit));
}

void UpdateOffersOnPanelOpenedBehaviour::CustomAwake() {
  SceneObject::CustomAwake();
  if (!_panel) return;
  _panel->PanelShowEvent.SubscribeOnceAsWeak(
      {this,
       [](const Ostrel::Core::EventArgs&) {
         Services().CurrentPlayer()->PlayerOffersActions().UpdateOffers({});
       }},
      true);
}

void UpdateOffersOnPanelOpenedBehaviour::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields.Above(FIELDS(_panel));
}

}  // namespace Brannick::Ui

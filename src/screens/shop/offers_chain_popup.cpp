#include "screens/shop/offers_chain_popup.h"

#include <iterator>

#include "app/contract/panel_instance.h"
#include "app/contract/service_locator.h"
#include "base/format.h"
#include "data/root/data_root.h"
#include "model/offers/offer_templates.h"
#include "model/offers/offers.h"
#include "model/player/seen_badges.h"
#include "model/records/rewards_popup_config.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/rect_transform.h"
#include "services/log/glog.h"
#include "ui/cards/flights/idle_rewards_animation_manager.h"
#include "ui/cards/offers/offer_animations.h"
#include "ui/cards/upwards.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<OfferSectionDataBundleLoader, OffersChainPopup, OffersChainPopupCloser>
    registered;

void LogStep(std::string_view step) {
  GLog::Info(Base::Format("[MULTIOFFER] {0}", step));
}

void Show(PanelOpening opening) {
  SceneObject::Services().PanelsManager()->Open(std::move(opening), {});
}

// On the main screen, the rewards fly to their counters. Elsewhere, a popup shows them.
void ShowRewardsAndReturn(const PanelInstance* shown, OffersChainAfterBuyConfig config) {
  const auto comeBack = [config = std::move(config)] { Show(config); };
  auto* const flights = FindRewardsAnimationManager();
  if (shown && shown->Type() == PanelType::MainScreen && flights) {
    return flights->CreateAnimation(comeBack);
  }
  Show(Model::RewardsPopupConfig{.OnRewardsClaimed = comeBack});
}

}  // namespace

uint64_t OfferSectionDataBundleLoader::GetFileId(const OfferSectionPointer& section) {
  return section->Data().Layout();
}

void OfferSectionDataBundleLoader::SetupBundle(const OfferSectionPointer& section,
                                               ChainedOffersSectionBehaviour& behaviour) {
  if (behaviour.AutoUpdate()) behaviour.Setup(*section);
}

void OffersChainPopup::Setup(OffersChainPopupConfig& config) {
  SetupChain(config, {});
}

// Takes the saved offers out of the configuration. The animation then plays only once, even if the
// player returns from another screen.
void OffersChainPopup::Setup(OffersChainAfterBuyConfig& config) {
  _savedListPosition = config.ListPosition;
  SetupChain(config, std::exchange(config.SavedOffers, {}));
}

void OffersChainPopup::SetupChain(const OffersChainPopupConfig& config, Records savedOffers) {
  LogStep("Setting up : OffersChainPopup");
  _config = config;
  _savedOffers = std::move(savedOffers);
  _popupFullyLoaded = _popupOpened = _isLeaving = false;
  if (config.ChainId == 0) {
    GLog::Warning("[MULTIOFFER] ChainId is incorrect");
    return PanelOf::Close();
  }
  Services().SeenBadges()->SetHomeOffersChainAsSeen(config.ChainId);
  _offerSectionDataBundleLoader->BundleInitializedEvent.SubscribeOnceAsWeak(
      {this, [this](const auto& section) { OnBundleLoaded(section.Data()); }}, true);
  _offerSectionDataBundleLoader->LoadBundleAsync(
      Services().DataRoot()->OfferSectionsCache().GetOrDefault(config.ChainId, true),
      {this, [this](ChainedOffersSectionBehaviour& section) {
         auto& cards = section.Grid().Get<OffersSectionInitializationGuard>();
         cards.AllOffersSpawnedEvent.SubscribeOnceAsWeak(
             {this, [this](const auto& slots) { OnAllOffersSpawned(slots.Data()); }});
         cards.AllOfferBehavioursInitializedEvent.SubscribeOnceAsWeak(
             {this, [this](const auto&) { OnPopupLoaded(); }});
         _section = &section;
         section.SetAutoUpdate(_savedOffers.empty());
       }});
}

void OffersChainPopup::OnBundleLoaded(ChainedOffersSectionBehaviour* section) {
  LogStep("Running: OnBundleLoaded callback");
  _section = section;
  if (!_savedOffers.empty()) ShowSavedOffers();
}

// Shows the offers as they were before the purchase. Which of them are unlocked depends on these
// saved offers, not on the player's current ones.
void OffersChainPopup::ShowSavedOffers() {
  OffersSectionBehaviour::Offers offers;
  for (const Tables::PlayerOfferRef& record : _savedOffers) {
    offers.push_back(std::make_shared<Model::OfferInstance>());
    offers.back()->UpdateData(*Services().DataRoot(), record);
  }
  for (const auto& offer : offers)
    offer->SetCustomSet(offers);
  _section->Setup(std::move(offers));
  _section->Grid().Transform().AsRectangle()->SetAnchoredPosition(_savedListPosition);
}

void OffersChainPopup::OnAllOffersSpawned(const OfferSlots& slots) {
  LogStep("Running: OnAllOffersSpawned callback");
  LogStep(Base::Format("Offers spawned: {0}", slots.size()));
  for (const auto& slot : slots) {
    if (!slot || !slot->BundleLoader()) continue;
    slot->BundleLoader()->BundleInitializedEvent.SubscribeOnceAsWeak(
        {this, [this](const auto& card) { Follow(*card.Data()); }});
    if (slot->Card()) Follow(*slot->Card());
  }
}

void OffersChainPopup::Follow(OfferBehaviour& card) {
  card.OfferBoughtEvent.SubscribeOnceAsWeak({this, [this](const auto&) { OnOfferBought(); }});
  card.BeforeBuyEvent.SubscribeOnceAsWeak({this, [this](const auto&) { OnBeforeBuy(); }});
}

void OffersChainPopup::OnPopupLoaded() {
  if (!_section || _popupFullyLoaded) return;
  LogStep("Running: OnPopupLoaded callback");
  OffersSectionAnimationHelper* const story = _section->AnimationHelper();
  if (!story) return GoLive();
  _popupFullyLoaded = true;
  if (std::exchange(_popupOpened, true)) return;
  if (_savedOffers.empty()) return story->PlayOpenAnimation();
  using Helper = OffersSectionAnimationHelper;
  const Platform::Handle<Helper> helper = story;
  helper->PlayOpenAnimation(
      {this, [this, helper] {
         if (!helper) return;
         helper->PlayBuyAnimation(
             {this, [this, helper] {
                if (helper) helper->PlayUnlockAnimation({this, &OffersChainPopup::GoLive});
              }});
       }});
}

void OffersChainPopup::GoLive() {
  if (std::exchange(_savedOffers, {}).empty() || !_section || _isLeaving) return;
  _section->SetAutoUpdate(true);
  _section->Setup(*Services().DataRoot()->OfferSectionsCache().GetOrDefault(_config.ChainId, true));
}

// Stops updates, so that the purchase doesn't replace the cards before the popup has closed.
void OffersChainPopup::OnBeforeBuy() {
  if (!_section) return;
  _offersSnapshot.clear();
  for (const auto& offer : _section->CurrentOffers())
    _offersSnapshot.push_back(offer->Data());
  _section->SetAutoUpdate(false);
}

void OffersChainPopup::OnOfferBought() {
  OffersChainAfterBuyConfig next;
  if (_section) {
    _section->SetAutoUpdate(false);
    next.ListPosition = _section->Grid().Transform().AsRectangle()->AnchoredPosition();
  }
  next.ChainId = _config.ChainId;
  next.SavedOffers = std::move(_offersSnapshot);
  CloseAnimated([next, bought = _config.OnOfferBoughtOverride](const PanelInstance* shown) {
    bought ? bought() : ShowRewardsAndReturn(shown, next);
  });
}

void OffersChainPopup::Close() {
  if (!_isLeaving) CloseAnimated({});
}

void OffersChainPopup::CloseAnimated(PanelLoadedDelegate onPanelLoaded) {
  _isLeaving = true;
  const auto leave = [this, onPanelLoaded = std::move(onPanelLoaded)] {
    PanelOf::Close(onPanelLoaded);
  };
  OffersSectionAnimationHelper* const story = _section ? _section->AnimationHelper() : nullptr;
  if (!story || !_popupFullyLoaded) return leave();
  story->PlayCloseAnimation({this, leave});
}

void OffersChainPopup::Describe(Platform::Fields& fields) {
  PanelOf::Describe(fields);
  fields(FIELDS(_offerSectionDataBundleLoader));
}

void OffersChainPopupCloser::Close() {
  const auto popup = Services().PanelsManager()->GetVisiblePanelByType(PanelType::OffersChainPopup);
  if (popup && popup->PanelBehaviour()) popup->PanelBehaviour()->Close();
}

void OffersChainPopupCloser::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields.Press("Close", &OffersChainPopupCloser::Close);
}

}  // namespace Brannick::Ui

#pragma once

#include <memory>
#include <vector>

#include "app/contract/scene_object.h"
#include "base/callback.h"
#include "data/tables/static/levels.h"
#include "framework/core/events/event_args.h"
#include "framework/core/events/weak_event.h"
#include "platform/animation/curve.h"
#include "platform/animation/tween.h"
#include "platform/scene/handle.h"

namespace Platform {
class CanvasGroup;
class LayoutElement;
class RectTransform;
}  // namespace Platform
namespace Brannick::Model {
class IHeroInstance;
class PlayerHeroesTeam;
class PlayerHeroesTeamHeroSlot;
}  // namespace Brannick::Model

namespace Brannick::Ui {

class HeroesTeamEditor;
class HeroInstanceCardBehaviour;
class MultiSwitch;
class MultiSwitchBroadcast;
class PlayAudio;
class SingleHeroesTeam;
class TeamMightTracker;

using HeroPointer = std::shared_ptr<Model::IHeroInstance>;

struct IsInTeamEditModeEventArgs : Ostrel::Core::EventArgs {
  bool IsInTeamEditMode = false;
};
struct HeroesTeamStateChangedEventArgs : Ostrel::Core::EventArgs {
  SingleHeroesTeam* CurrentTeam = nullptr;
  int32_t CurrentTeamIndex = -1;
};

// A slot of the team that an editor shows.
class HeroTeamSlot : public SceneObject {
 public:
  void Setup(SingleHeroesTeam& team, int32_t index);
  HeroPointer Hero() const;
  bool IsSlotActive() const { return _isSlotActive; }
  void SetAsActiveSlot() { SetActive(true); }
  void SetAsInactiveSlot() { SetActive(false); }
  void SetHero(HeroPointer hero);
  // Removes the hero from the team and tells the server at once.
  void RemoveHero();
  void UpdateDisplayedCard();
  void OnSlotClicked();
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomOnEnable() override;

 private:
  void SetActive(bool isActive);
  // Null before the first setup.
  Model::PlayerHeroesTeamHeroSlot* Data() const;

  Platform::Handle<MultiSwitch> _slotActive;
  Platform::Handle<HeroInstanceCardBehaviour> _heroInstance;
  Platform::Handle<MultiSwitch> _heroCardActiveSwitch;
  Platform::Handle<PlayAudio> _removedSound;

  // Set at run time, not by layouts.
  bool _isSlotActive = false;
  Platform::Handle<SingleHeroesTeam> _team;
  int32_t _place = 0;
};

// The five slots of one team. The next hero is put into the active slot.
class SingleHeroesTeam : public SceneObject {
 public:
  void Setup(int32_t teamNumber, HeroesTeamEditor* editor);
  void ChangeActiveSlot(HeroTeamSlot* slot);
  void SetFirstEmptyAsActive();
  bool CanInsertHeroCard(const HeroPointer& hero) const;
  bool InsertHeroCard(const HeroPointer& hero);
  void RemoveHeroCard(const HeroPointer& hero, bool sendToServer);
  // Null if the hero isn't in the team.
  HeroTeamSlot* GetSlotForHero(const HeroPointer& hero) const;
  int32_t GetSlotIndex(const HeroTeamSlot* slot) const;
  int32_t GetActiveSlotIndex() const { return GetSlotIndex(_activeSlot.Get()); }
  void TeamStateChanged();
  void RefreshPowerDisplay(bool isInstant);
  void SendStateToServer(Base::Callback<void()> onAnswered = {});
  bool IsDefenceTeam() const;
  const std::vector<Platform::Handle<HeroTeamSlot>>& Slots() const { return _slots; }
  // The team's number on the server, counted from 1.
  int32_t Index() const { return _index; }
  HeroesTeamEditor* TeamEditor() const;
  // Null before the first setup.
  Model::PlayerHeroesTeam* PlayerHeroesTeamData() const;
  void Describe(Platform::Fields& fields) override;

 private:
  std::vector<Platform::Handle<HeroTeamSlot>> _slots;
  Platform::Handle<TeamMightTracker> _teamMightTracker;

  // Set at run time, not by layouts.
  Platform::Handle<HeroesTeamEditor> _teamEditor;
  Platform::Handle<HeroTeamSlot> _activeSlot;
  int32_t _index = 0;
  bool _isSetUp = false;
};

// Shows the team for a type of levels, and lets the player change it. The changes are sent to the
// server when he has finished.
class HeroesTeamEditor : public SceneObject {
 public:
  void Setup(bool isInstant);
  void UpdateData();
  void RefreshPower(bool isInstant);
  bool CanInsertHeroCard(const HeroPointer& hero) const;
  void InsertCard(const HeroPointer& hero);
  void RemoveCard(const HeroPointer& hero);
  // Removes the hero from the team, or adds him if that is possible.
  void ToggleCard(const HeroPointer& hero);
  void OnClickEditTeam();
  void OnBackButtonPressed();
  void OpenTeamEdit(bool isAnimated);
  void LeaveTeamEdit(bool isAnimated);
  void BlockerChangeActive(bool isActive);
  void TeamsEditorStateChanged();
  // -1 if the type of levels has no team.
  int32_t TeamIndex() const;
  bool IsInEditMode() const { return _isInEditMode; }
  SingleHeroesTeam& Team() const { return *_team; }
  Tables::LevelType TeamToEdit() const { return _teamToEdit; }
  void SetTeamToEdit(Tables::LevelType type) { _teamToEdit = type; }
  void Describe(Platform::Fields& fields) override;

  Ostrel::Core::BevitorWeakEvent<HeroesTeamStateChangedEventArgs> HeroesTeamStateChangedEvent;
  Ostrel::Core::BevitorWeakEvent<IsInTeamEditModeEventArgs> IsInEditModeChangedEvent;

 protected:
  void CustomStart() override;
  void CustomOnEnable() override;
  void CustomOnDisable() override;

 private:
  // Returns the number of the edited team, counted from 1. Returns 1 if the type of levels has no
  // team.
  int32_t EditedTeam() const;
  void SetEditMode(bool isOn, bool isAnimated);
  bool MoveTo(bool isEditing, bool isAnimated);

  Platform::Handle<SingleHeroesTeam> _team;
  Platform::Handle<MultiSwitchBroadcast> _upgradeModeBroadcast;
  Platform::Handle<Platform::GameObject> _blocker;
  Platform::Handle<Platform::RectTransform> _topRect;
  Platform::Handle<Platform::RectTransform> _topPositionTeamEditOpened;
  Platform::Handle<Platform::RectTransform> _topPositionTeamEditClosed;
  Platform::Handle<Platform::LayoutElement> _topLayout;
  Platform::Handle<Platform::RectTransform> _topFlexibleSizeTeamEditOpened;
  Platform::Handle<Platform::RectTransform> _topFlexibleSizeTeamEditClosed;
  Platform::Handle<Platform::RectTransform> _backgroundRect;
  Platform::Handle<Platform::RectTransform> _backgroundSizeTeamEditOpened;
  Platform::Handle<Platform::RectTransform> _backgroundSizeTeamEditClosed;
  Platform::Handle<Platform::RectTransform> _teamEditBottomMenuRect;
  Platform::Handle<Platform::RectTransform> _teamEditBottomMenuOpened;
  Platform::Handle<Platform::RectTransform> _teamEditBottomMenuClosed;
  Platform::Handle<Platform::CanvasGroup> _teamEditCanvas;
  Platform::Handle<Platform::CanvasGroup> _editButtonCanvas;
  Platform::Handle<Platform::CanvasGroup> _capacityButtonCanvas;
  float _animationDuration = 0.5F;
  Platform::Curve _animationCurve = Platform::Curve::Linear();
  Tables::LevelType _teamToEdit = Tables::LevelType::Campaign;

  // Set at run time, not by layouts.
  bool _isInEditMode = false;
  bool _initialized = false;
  Platform::Tween _teamEditAnimation;
};

}  // namespace Brannick::Ui

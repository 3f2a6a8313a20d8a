#include "app/panels/loading_panels_manager.h"

#include <algorithm>

#include "app/contract/service_locator.h"
#include "base/rounding.h"
#include "data/root/data_root.h"
#include "framework/core/engine/ostrel_image.h"
#include "framework/core/kernel/localization.h"
#include "model/texts/localization.h"
#include "platform/device/host.h"
#include "platform/effects/texture.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/ui/label.h"
#include "services/log/glog.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::App {
namespace {

const Platform::Registered<LoadingPanelsConfig, LoadingPanelsManagerExtension,
                           LoadingPanelBehaviour, LoadingPanelsManager>
    registered;

template <class T>
const T& OneOf(const std::vector<T>& all) {
  return all[Platform::Host::Current().Random().Range(0, static_cast<int>(all.size()))];
}

void WarnOfUnassigned(const std::string& reference, const LoadingPanelsManager* manager) {
  GLog::Warning(reference +
                    " reference is unassigned for build size optimization, reassign it to restore "
                    "functionality.",
                manager);
}

}  // namespace

const LoadingPanelConfig* LoadingPanelsConfig::GetRandomLoadingPanel(LoadingPanelType type,
                                                                     float chance) const {
  std::vector<const LoadingPanelConfig*> pool;
  std::vector<const LoadingPanelConfig*> wanted;
  for (const LoadingPanelConfig& card : _panels) {
    pool.push_back(&card);
    if (card.Type == type) wanted.push_back(&card);
  }
  if (pool.empty()) return nullptr;
  if (!wanted.empty()) {
    const float share = static_cast<float>(wanted.size()) / static_cast<float>(pool.size());
    const auto more = Base::HalfToEven<int>((std::clamp(chance, 0.0F, 1.0F) - share) * 10);
    for (int i = 0; i < more; ++i)
      pool.push_back(OneOf(wanted));
  }
  return OneOf(pool);
}

const LoadingPanelsManagerExtension::LoadingPanelTypeConfig*
LoadingPanelsManagerExtension::GetLoadingPanelConfig(PanelType current, PanelType previous) const {
  const auto last = std::ranges::find_if(_types.rbegin(), _types.rend(), [&](const auto& type) {
    return type.CurrentPanelType == current && type.PreviousPanelType == previous;
  });
  return last == _types.rend() ? nullptr : &*last;
}

LoadingPanelType LoadingPanelsManagerExtension::GetLoadingPanelType(PanelType current,
                                                                    PanelType previous) const {
  const auto* const between = GetLoadingPanelConfig(current, previous);
  return between ? between->LoadingPanelType : LoadingPanelType::Unknown;
}

float LoadingPanelsManagerExtension::GetLoadingPanelChance(PanelType current,
                                                           PanelType previous) const {
  const auto* const between = GetLoadingPanelConfig(current, previous);
  return between ? between->Chance : 0;
}

bool LoadingPanelBehaviour::IsVisible() const {
  return _visibleSwitch && _visibleSwitch->State() > 0;
}

void LoadingPanelBehaviour::Show(const LoadingPanelConfig& card, Action onFinish,
                                 PanelSetupConfigPointer nextPanel) {
  SetupFinishAction(std::move(onFinish), std::move(nextPanel));
  auto& texts = *Services().Localization();
  _titleLabel->SetText(texts.Translate(card.TitleTag));
  _descriptionLabel->SetText(texts.Translate(card.DescriptionTag));
  _image->SetSprite(card.Sprite);
  _image->SetNativeSize();
  _visibleSwitch->SetState(true);
  _closing.Stop();
  _closing = StartRoutine(CloseWhenReady());
}

Platform::Routine LoadingPanelBehaviour::CloseWhenReady() {
  co_await Platform::WaitSeconds(_minimumShowTime);
  while (_nextPanel && !_nextPanel->AreAllAssetsLoaded)
    co_await Platform::NextFrame();
  Close();
}

void LoadingPanelBehaviour::SetupFinishAction(Action onFinish, PanelSetupConfigPointer nextPanel) {
  _onFinish = std::move(onFinish);
  _nextPanel = std::move(nextPanel);
}

void LoadingPanelBehaviour::Close() {
  _visibleSwitch->SetState(false);
  if (const Action onFinish = std::exchange(_onFinish, {})) onFinish();
}

LoadingPanelBehaviour* LoadingPanelsManager::LoadingPanel() const {
  if (!_loadingPanel) WarnOfUnassigned("Loading Panel Behaviour", this);
  return _loadingPanel.Get();
}

void LoadingPanelsManager::TryShowLoadingPanel(Switch panels, Action onFinish,
                                               PanelSetupConfigPointer nextPanel) {
  if (IsVisible()) {
    return _loadingPanel->SetupFinishAction(std::move(onFinish), std::move(nextPanel));
  }
  const LoadingPanelType type =
      _extension ? _extension->GetLoadingPanelType(panels.Current, panels.Previous)
                 : LoadingPanelType::Unknown;
  if (type == LoadingPanelType::Unknown) return;
  ShowLoadingPanel(type, panels, std::move(onFinish), std::move(nextPanel));
}

void LoadingPanelsManager::ShowLoadingPanel(LoadingPanelType type, Switch panels, Action onFinish,
                                            PanelSetupConfigPointer nextPanel) {
  if (IsVisible()) {
    return _loadingPanel->SetupFinishAction(std::move(onFinish), std::move(nextPanel));
  }
  if (!_config) return WarnOfUnassigned("Loading Panel Config", this);
  LoadingPanelBehaviour* const panel = LoadingPanel();
  if (!panel) return;
  const float chance =
      _extension ? _extension->GetLoadingPanelChance(panels.Current, panels.Previous) : 0;
  const auto* const card = _config->GetRandomLoadingPanel(type, chance);
  if (card) panel->Show(*card, std::move(onFinish), std::move(nextPanel));
}

void LoadingPanelConfig::Describe(Platform::Fields& fields) {
  fields(FIELDS(Type, Sprite, TitleTag, DescriptionTag));
}

void LoadingPanelsConfig::Describe(Platform::Fields& fields) {
  ExtendedBehaviour::Describe(fields);
  fields.Optional(FIELDS(_panels));
}

void LoadingPanelsManagerExtension::LoadingPanelTypeConfig::Describe(Platform::Fields& fields) {
  fields(FIELDS(PreviousPanelType, CurrentPanelType, LoadingPanelType, Chance));
}

void LoadingPanelsManagerExtension::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields.Optional(FIELDS(_types));
}

void LoadingPanelBehaviour::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_titleLabel, _descriptionLabel, _image, _visibleSwitch, _minimumShowTime));
}

void LoadingPanelsManager::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields.SameObject(FIELDS(_config, _extension));
  fields(FIELDS(_loadingPanel));
}

}  // namespace Brannick::App

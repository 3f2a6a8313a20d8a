/*
 * Shows loading on screen in two independent ways. LoadingStatusBehaviour is driven by events:
 * each loading event rewrites its labels and its bar completely, so nothing of an earlier state
 * remains. StaticDataDownloadBehaviour polls the static data helper on each update and touches its
 * switch only when the answer changes.
 */
#include "app/start/loading_status_behaviour.h"

#include "app/contract/service_locator.h"
#include "base/format.h"
#include "base/number_text.h"
#include "base/rounding.h"
#include "data/root/data_root.h"
#include "data/root/static_data_helper.h"
#include "framework/core/kernel/code_statics.h"
#include "framework/core/kernel/localization.h"
#include "framework/core/threading/coroutine_runner.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/label.h"
#include "ui/toolkit/bars/progress_bar.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::App {
namespace {

const Platform::Registered<LoadingStatusBehaviour, StaticDataDownloadBehaviour> registered;

// "PlayerLogIn" becomes "player log in".
std::string InWords(std::string_view name) {
  std::string words;
  for (const char letter : name) {
    const bool isCapital = letter >= 'A' && letter <= 'Z';
    // Each capital after the first letter starts a word, so "LoadIP" becomes "load i p".
    if (isCapital && !words.empty()) words += ' ';
    words += isCapital ? static_cast<char>(letter - 'A' + 'a') : letter;
  }
  return words;
}

std::string InKilobytes(int64_t bytes) {
  return Base::ToText(Base::HalfToEvenDecimals(static_cast<double>(bytes) / 1024, 2)) + " kB";
}

}  // namespace

void LoadingStatusBehaviour::CustomStart() {
  SceneObject::CustomStart();
  IGameMaster* const gameMaster = GameMaster();
  if (!gameMaster) return;
  // Loading may have begun before this object started, so the last known state is shown first.
  // Without it the labels would keep their old content until the next event.
  if (const auto& last = gameMaster->LastLoadingState()) OnLoadingStateChanged(*last);
  gameMaster->LoadingStatus.SubscribeOnceAsWeak(
      {this, &LoadingStatusBehaviour::OnLoadingStateChanged}, true);
}

void LoadingStatusBehaviour::OnLoadingStateChanged(const GameLoadingEventArgs& args) {
  _labelText->SetText(GetLabelText(args.State));
  _debugText->SetText(Ostrel::Core::CodeStatics::EnableDevelopmentTools()
                          ? InWords(Base::EnumText(args.State)) + " " + args.Info.value_or("")
                          : "");
  ShowProgress(args);
}

// The first entry for the state wins, and a state without an entry gives an empty label. The
// entry's own text is used while the services or the localization don't exist yet, which is normal
// early in loading.
std::string LoadingStatusBehaviour::GetLabelText(GameLoadingState state) const {
  const auto tag = std::ranges::find(_tags, state, &StateTag::State);
  if (tag == _tags.end()) return "";
  const auto* const services = ServiceLocator();
  auto* const texts = services ? services->DataRoot()->Localization() : nullptr;
  if (tag->LocalizationTag.empty() || !texts) return tag->Text;
  const std::string translated = texts->Translate(tag->LocalizationTag, {});
  // Getting the tag itself back counts as a missing translation, so the player never sees a raw
  // tag.
  return translated == tag->LocalizationTag ? tag->Text : translated;
}

void LoadingStatusBehaviour::ShowProgress(const GameLoadingEventArgs& args) const {
  // Without a percentage the bar is hidden rather than shown at zero.
  _progressBar->Object().SetActive(args.Pct.has_value());
  if (args.Pct) _progressBar->SetValue(*args.Pct);
  // Pct is a fraction, and the cast cuts off decimals: 0.999 shows as 99%.
  _percentageText->SetText(args.Pct ? Base::Format("{0}%", static_cast<int>(*args.Pct * 100)) : "");

  const int64_t downloaded = args.DownloadedBytes.value_or(0);
  const int64_t total = args.TotalBytes.value_or(0);
  std::string size = downloaded > 0 ? InKilobytes(downloaded) : "";
  // The total is added only to a positive downloaded size. A total alone shows nothing, and an
  // unknown total leaves just the downloaded size.
  if (!size.empty() && total > 0) size += " / " + InKilobytes(total);
  _downloadedDataText->SetText(size);
}

void LoadingStatusBehaviour::StateTag::Describe(Platform::Fields& fields) {
  fields(FIELDS(State, Text, LocalizationTag));
}

void LoadingStatusBehaviour::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_labelText, _debugText, _percentageText, _downloadedDataText, _progressBar, _tags));
}

void StaticDataDownloadBehaviour::OnUpdate() {
  static constexpr float secondsToStay = 1;
  const auto* const services = ServiceLocator();
  const auto* const staticData = services ? services->StaticDataHelper() : nullptr;
  const bool isDownloading = staticData && staticData->IsDownloadingData();
  // The exchange stores the new value and yields the old one, so everything below runs only on the
  // update where a download starts or ends.
  if (isDownloading == std::exchange(_isDownloading, isDownloading)) return;
  // A download that starts within a second of the last one's end must cancel the pending
  // switch-off, which would otherwise hide it while it is running.
  _switchingOff.Stop();
  // Switching on is immediate. So is switching off if there are no services, since there is then
  // no runner to delay it.
  if (isDownloading || !services) return _switch->SetState(isDownloading);
  _switchingOff = services->CoroutineRunner()->Schedule([this] { _switch->SetState(false); },
                                                        secondsToStay, this);
}

void StaticDataDownloadBehaviour::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_switch));
}

}  // namespace Brannick::App

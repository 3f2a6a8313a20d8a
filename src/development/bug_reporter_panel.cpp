/*
 * Shows the form for a bug report and hands its entries to `BugReporter`. `Setup` resets the
 * entries, fills in the last reporter's name and loads the screenshot that was saved before the
 * form opened. Sending checks the title and the name, locks the form and starts the request. The
 * callback unlocks it, and closes it only if the report has arrived, so that after a failure the
 * entries are still there for another try.
 */
#include <array>
#include <string>

#include "app/contract/alerts.h"
#include "app/contract/app_info.h"
#include "app/contract/panel_behaviour.h"
#include "app/contract/panel_type.h"
#include "app/contract/service_locator.h"
#include "base/format.h"
#include "base/text.h"
#include "data/root/local_data_manager.h"
#include "data/root/player_profile.h"
#include "development/bug_reporter.h"
#include "framework/services/device/device_info.h"
#include "framework/services/storage/file_storage.h"
#include "platform/device/host.h"
#include "platform/effects/texture.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/ui/drop_down.h"
#include "platform/ui/image.h"
#include "platform/ui/text_field.h"
#include "services/log/glog.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Development {
namespace {

// `Setup` chooses the defaults by position: 7 is "Vantic" here, and 2 is "Medium" in the next
// list. Adding or moving entries can require new numbers there.
const std::vector<std::string> kComponents = {
    "Art", "Backend", "BI", "Game design", "Marketing", "Sound", "Support Social Media", "Vantic"};
const std::vector<std::string> kPriorities = {"Blocker", "High", "Medium", "Low", "Lowest"};

// Throws `std::out_of_range` if nothing valid is chosen. A value of -1 becomes a huge index, which
// `at` rejects.
std::string Chosen(const Platform::DropDown& list) {
  return list.Options().at(static_cast<size_t>(list.Value()));
}

// The form in which testers report a bug.
class BugReporterPanel : public PanelBehaviour {
 public:
  BugReporterPanel() : PanelBehaviour(Brannick::PanelType::BugReporter) {}

  void OnClickSend() {
    // Without this, a second press during the request would send the report twice.
    if (_isSending) return;
    // Only the checks trim the texts. They are stored and sent as typed.
    if (Base::Trim(_title->Text()).empty()) return Say("TITLE REQUIRED");
    if (Base::Trim(_name->Text()).empty()) return Say("NAME REQUIRED");
    // Stored before sending, so that the next form starts with this name even if this report
    // fails.
    Services().LocalData()->BugReporterReporterName().Set(_name->Text());
    // Must come before the call. Without an error sender, the callback runs inside
    // `SendBugReport`, and locking the form after that would leave it locked for good.
    SetSending(true);
    BugReporter(Services())
        .SendBugReport({.Reporter = _name->Text(),
                        .Title = _title->Text(),
                        .Description = GenerateDescription(),
                        .Priority = Chosen(*_priority),
                        .Component = Chosen(*_component)},
                       {this, [this](bool hasArrived) { OnSent(hasArrived); }});
  }
  void OnClickCancel() { Close(); }

  bool SetSortingLayerID(int /*sortingLayerId*/) override { return false; }

  void Describe(Platform::Fields& fields) override {
    PanelBehaviour::Describe(fields);
    fields(FIELDS(_name, _title, _description, _component, _priority, _screenshot, _sendingSwitch));
    fields.Press("OnClickSend", &BugReporterPanel::OnClickSend);
    fields.Press("OnClickCancel", &BugReporterPanel::OnClickCancel);
  }

 protected:
  void Setup() override {
    _title->SetText("");
    _description->SetText("");
    _component->SetOptions(kComponents);
    _component->SetValueSilently(7);
    _priority->SetOptions(kPriorities);
    _priority->SetValueSilently(2);
    _name->SetText(Services().LocalData()->BugReporterReporterName().Get());
    ShowScreenshot();
    SetSending(false);
  }

 private:
  void OnSent(bool hasArrived) {
    SetSending(false);
    if (!hasArrived) return Say("The report could not be sent. Try again.");
    Say("Bug report sent.");
    Close();
  }

  // Changes the lock and its display together, so that they can't disagree.
  void SetSending(bool isSending) {
    _isSending = isSending;
    _sendingSwitch->SetState(isSending);
  }

  void ShowScreenshot() const {
    auto& files = *Services().FileStorage();
    const std::string path = BugReporter(Services()).GetScreenshotPath();
    const auto texture =
        files.FileExists(path) ? Platform::Texture::FromPng(files.LoadFile(path)) : nullptr;
    // Without a picture, this clears the image, so that none from an earlier report stays visible.
    _screenshot->SetSprite(texture ? std::make_shared<Platform::Sprite>(texture) : nullptr);
  }

  static void Say(const std::string& text) {
    GLog::Info(text);
    const auto* const screens = Services().PanelsManager();
    // Without a panels manager or an alert manager, the text appears only in the log.
    if (screens && screens->AlertManager()) screens->AlertManager()->Show({.Message = text});
  }

  std::string GenerateDescription() const {
    auto& services = Services();
    const auto& player = *services.PlayerProfile();
    return Base::Format(
        "user name: {0}\nhero id: {1}\nhero name: {2}\nversion: {3}\ndevice: {4}\nos: {5}\n"
        "server: {6}\ndescription:\n{7}\n",
        _name->Text(), player.PlayerID(), player.DisplayName(), GameVersion::GetBundleIdentifier(),
        services.DeviceInfo()->Model(), Platform::Host::Current().Device().PlatformName,
        Base::EnumText(services.LocalData()->ServerType().Get()), _description->Text());
  }

  Platform::Handle<Platform::TextField> _name;
  Platform::Handle<Platform::TextField> _title;
  Platform::Handle<Platform::TextField> _description;
  Platform::Handle<Platform::DropDown> _component;
  Platform::Handle<Platform::DropDown> _priority;
  Platform::Handle<Platform::Image> _screenshot;
  Platform::Handle<Ui::MultiSwitch> _sendingSwitch;

  // Set at run time, not by layouts.
  bool _isSending = false;
};

// The class can't be named outside this file, so the form is made known to the platform only by
// this object.
const Platform::Registered<BugReporterPanel> registered;

}  // namespace
}  // namespace Brannick::Development

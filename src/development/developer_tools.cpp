#include "development/developer_tools.h"

#include <array>

#include "app/contract/screen_place.h"
#include "app/contract/service_locator.h"
#include "base/text.h"
#include "data/root/data_root.h"
#include "data/tables/player/server_state.h"
#include "development/bug_reporter.h"
#include "development/console_commands.h"
#include "framework/core/kernel/process_state.h"
#include "net/requests/diagnostic_requests.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/label.h"
#include "platform/ui/text_field.h"
#include "ui/toolkit/lists/rows.h"

namespace Brannick::Development {
namespace {

const Platform::Registered<DeveloperTools> registered;
const PlacedOn<DeveloperTools> placed("Developers");

constexpr size_t kLongestOutput = 1500;

struct Option {
  std::string_view Category;
  std::string_view Title;
  std::string_view Command;
  bool IsSwitch = false;  // read and set by the command
};

constexpr auto kOptions = std::to_array<Option>({
    {"Local data", "ResetAll", "localdata.reset-all"},
    {"Local data", "ResetPlayer", "localdata.reset-player"},
    {"App control", "Reload", "app.reload"},
    {"App control", "Shutdown", "app.shutdown"},
    {"App control", "Exception", "app.throw-exception"},
    {"App control", "ExceptionInThreadPool", "app.throw-exception-in-thread-pool"},
    {"App control", "ReloadOnError", "app.reloading-enabled", true},
    {"Networking", "OfflineMode", "net.offline_mode", true},
    {"Debugging", "ShowDebugInfoOnLabels", "debug.show-info-on-labels", true},
    {"Debugging", "LogVerboseMode", "debug.log-verbose-mode", true},
    {"Debugging", "DevInfo", "debug.show-dev-info", true},
    {"Debugging", "LocalizationTestMode", "debug.localization-test", true},
    {"Debugging", "FakeBuy", "store.fake", true},
    {"Debugging", "PerformanceModeEnabled", "perf.mode", true},
    {"Debugging", "DebugInitialAssets", "debug.debug-init-assets", true},
    {"Audio", "AudioEnabled", "audio.enabled", true},
    {"Quality", "100%", "perf.quality Quality100"},
    {"Quality", "75%", "perf.quality Quality75"},
    {"Quality", "50%", "perf.quality Quality50"},
    {"Quality", "Reset RAM", "perf.ram.reset"},
});

std::string Ask(const std::string& line) {
  return ConsoleCommands::Current().Execute(line);
}

struct Instance {
  Platform::Handle<DeveloperTools> Tools;
};

}  // namespace

DeveloperTools* DeveloperTools::Current() {
  return Ostrel::Kernel::ProcessState::Current().Slot<Instance>().Tools.Get();
}

StaticDataDrafts* DeveloperTools::Drafts() {
  DeveloperTools* const tools = Current();
  return tools && tools->_drafts ? &*tools->_drafts : nullptr;
}

void DeveloperTools::AskServer(Brannick::ServiceLocator& services, const std::string& command) {
  Brannick::Send<Net::DevConsoleExecuteCommand>(services, &services, command)
      .Finally([&services](const FlatBuffersNetworkResponse& answer) {
        DeveloperTools* const tools = Current();
        if (!tools || !answer.WasTypeUpdated<Tables::ConsoleMsg>()) return;
        tools->Print(services.DataRoot()->ConsoleMsg().Msg().value_or(""));
      });
}

void DeveloperTools::CustomAwake() {
  SceneObject::CustomAwake();
  Ostrel::Kernel::ProcessState::Current().Slot<Instance>().Tools = this;
  ConsoleCommands::Current().SetHandler([](const std::string& line) {
    DeveloperTools* const tools = Current();
    return tools && tools->TryHandleCommand(line);
  });
  _line->OnValueChanged().Add({this, [this](const std::string&) { ShowRows(); }});
}

void DeveloperTools::CustomStart() {
  SceneObject::CustomStart();
  _drafts.emplace(Services());
  _drafts->Download([] {});
}

void DeveloperTools::Toggle() {
  _window->SetActive(!_window->IsActive());
  if (_window->IsActive()) ShowRows();
}

void DeveloperTools::Execute() {
  const std::string line(Base::Trim(_line->Text()));
  _line->SetText("");
  if (!line.empty()) Run(line);
}

void DeveloperTools::ReportBug() {
  _window->SetActive(false);
  BugReporter(Services()).ShowBugReporterWindow();
}

// Lines that begin with a dot are the server's.
bool DeveloperTools::TryHandleCommand(const std::string& line) {
  if (!line.starts_with('.') || Base::ToLower(line).starts_with(".helper.")) return false;
  const size_t end = std::min(line.find(' '), line.size());
  Print("Sending command to server...");
  AskServer(Services(), Base::ToLower(line.substr(1, end - 1)) + line.substr(end));
  return true;
}

void DeveloperTools::Run(const std::string& line) {
  Print("> " + line);
  Print(Ask(line));
  ShowRows();
}

// The newest lines stand first.
void DeveloperTools::Print(std::string_view text) {
  if (text.empty()) return;
  const std::string all = std::string(text) + "\n" + _output->Text();
  _output->SetText(Base::ReplaceInvalidUtf8(all.substr(0, kLongestOutput), ""));
}

void DeveloperTools::ShowRows() {
  if (!_line->Text().empty()) {
    return _rows->Show(ConsoleCommands::Current().Complete(_line->Text()),
                       [this](Ui::Row& row, const std::string& command) {
                         row.Title(command).OnTap([this, command] {
                           _line->SetText(command.substr(0, command.find(' ')));
                         });
                       });
  }
  _rows->Show(kOptions, [this](Ui::Row& row, const Option& option) {
    const std::string command(option.Command);
    const bool isOn = option.IsSwitch && Ask(command) == "true";
    row.Title(std::string(option.Title))
        .Text(std::string(option.Category))
        .Choose(isOn)
        .OnTap([this, command, isSwitch = option.IsSwitch, isOn] {
          Run(isSwitch ? command + (isOn ? " off" : " on") : command);
        });
  });
}

void DeveloperTools::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_window, _line, _output, _rows));
  fields.Press("Toggle", &DeveloperTools::Toggle);
  fields.Press("Execute", &DeveloperTools::Execute);
  fields.Press("ReportBug", &DeveloperTools::ReportBug);
}

}  // namespace Brannick::Development

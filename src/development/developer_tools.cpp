#include "development/developer_tools.h"

#include "app/contract/screen_place.h"
#include "app/contract/service_locator.h"
#include "base/text.h"
#include "data/root/data_root.h"
#include "data/tables/player/server_state.h"
#include "development/bug_reporter.h"
#include "development/console_commands.h"
#include "development/sr_options.h"
#include "framework/core/kernel/process_state.h"
#include "net/requests/diagnostic_requests.h"
#include "platform/audio/audio.h"
#include "platform/audio/sound_mixer.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/input.h"
#include "platform/ui/label.h"
#include "platform/ui/text_field.h"
#include "services/audio/fmod_audio_manager.h"
#include "ui/toolkit/lists/rows.h"

namespace Brannick::Development {
namespace {

const Platform::Registered<DeveloperTools> registered;
const PlacedOn<DeveloperTools> placed("Developers");

constexpr size_t kLongestOutput = 1500;

std::string Ask(const std::string& line) {
  return ConsoleCommands::Current().Execute(line);
}

// The list has a line for each command, with a dot before its name.
std::vector<std::string> FindServerCommands(std::string_view list) {
  std::vector<std::string> names;
  for (const std::string_view line : Base::Split(list, "\n")) {
    const size_t start = line.find('.');
    if (start != line.npos) names.emplace_back(line.substr(start, line.find(' ', start) - start));
  }
  return names;
}

struct Instance {
  Platform::Handle<DeveloperTools> Tools;
};

const CommandGroup ConsoleWindowCommands("console.",
                                         {{"open", [] { DeveloperTools::OpenCurrent(); }}});

}  // namespace

void DeveloperTools::OpenCurrent() {
  if (DeveloperTools* const tools = Current()) tools->OpenConsole();
}

DeveloperTools* DeveloperTools::Current() {
  return Ostrel::Kernel::ProcessState::Current().Slot<Instance>().Tools.Get();
}

StaticDataDrafts* DeveloperTools::Drafts() {
  DeveloperTools* const tools = Current();
  return tools && tools->_drafts ? &*tools->_drafts : nullptr;
}

void DeveloperTools::AskServer(Brannick::ServiceLocator& services, const std::string& command,
                               bool isPrinted) {
  Brannick::Send<Net::DevConsoleExecuteCommand>(services, &services, command)
      .Finally([&services, command, isPrinted](const FlatBuffersNetworkResponse& answer) {
        if (!answer.WasTypeUpdated<Tables::ConsoleMsg>()) return;
        const Tables::ConsoleMsg message = services.DataRoot()->ConsoleMsg();
        const std::string text(message.Msg().value_or(""));
        if (command == "help") ConsoleCommands::Current().SetOtherNames(FindServerCommands(text));
        if (DeveloperTools* const tools = Current(); tools && isPrinted) tools->Print(text);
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
  SROptions::Current().PropertyChanged.Add({this, [this](std::string_view) { ShowRows(); }});
}

void DeveloperTools::CustomStart() {
  SceneObject::CustomStart();
  _drafts.emplace(Services());
  _drafts->Download([] {});
  AskServer(Services(), "help", false);
}

void DeveloperTools::OnUpdate() {
  SceneObject::OnUpdate();
  if (Platform::Input::Current().WasToolsKeyPressed())
    _window->IsActive() ? Toggle() : OpenConsole();
  const auto* const mixer =
      dynamic_cast<Platform::SoundMixer*>(&Platform::Audio::Current().Engine());
  const bool isShown = mixer && FMODAudioManager::IsDebugOverlayVisible();
  _sounds->SetText(isShown ? Base::Join(mixer->ListPlaying(), "\n") : "");
}

void DeveloperTools::Toggle() {
  _window->SetActive(!_window->IsActive());
  if (_window->IsActive()) ShowRows();
}

void DeveloperTools::OpenConsole() {
  _window->SetActive(true);
  ShowRows();
  _line->Focus();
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

// Lines that begin with a dot are commands of the server.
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

// The newest text comes first.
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
  ShowOptions();
}

void DeveloperTools::ShowOptions() {
  using Kind = SROptions::Kind;
  _rows->Show(SROptions::Current().All(), [this](Ui::Row& row, const SROptions::Option& option) {
    const std::string value = SROptions::Current().Read(option);
    const bool isSwitch = option.Is == Kind::Switch;
    row.Title(std::string(option.Title()))
        .Text(std::string(option.Category))
        .Value(isSwitch ? "" : value)
        .Choose(isSwitch && value == "true")
        .OnTap([this, option] {
          // Only fills in the command, because the developer has to type the number.
          if (option.Is == Kind::Number) return _line->SetText(std::string(option.Command) + " ");
          Print(SROptions::Current().Use(option));
        });
  });
}

void DeveloperTools::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_window, _line, _output, _sounds, _rows));
  fields.Press("Toggle", &DeveloperTools::Toggle);
  fields.Press("Execute", &DeveloperTools::Execute);
  fields.Press("ReportBug", &DeveloperTools::ReportBug);
}

}  // namespace Brannick::Development

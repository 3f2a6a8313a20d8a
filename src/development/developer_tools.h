#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "app/contract/scene_object.h"
#include "development/static_data_drafts.h"
#include "platform/scene/handle.h"

namespace Platform {
class Label;
class TextField;
}  // namespace Platform
namespace Brannick::Ui {
class Row;
template <class RowClass>
class ListOf;
}  // namespace Brannick::Ui

namespace Brannick::Development {

// A small button above all screens, and the window that it opens. The window has a line for
// commands, their output, and below it the options for developers or the commands that begin with
// the typed text.
class DeveloperTools : public SceneObject {
 public:
  // Null while there are no screens.
  static StaticDataDrafts* Drafts();
  // Runs a command of the game server, and prints the answer. With "help", the console also learns
  // the names of the server's commands.
  static void AskServer(Brannick::ServiceLocator& services, const std::string& command,
                        bool isPrinted = true);

  static void OpenCurrent();

  void Toggle();
  // Opens the window and focuses the line for commands.
  void OpenConsole();
  void Execute();
  // Closes the window first, so that it isn't in the screenshot.
  void ReportBug();

  // Opens or closes the window if its key was pressed, and updates the list of playing sounds.
  void OnUpdate() override;
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;
  void CustomStart() override;

 private:
  static DeveloperTools* Current();
  bool TryHandleCommand(const std::string& line);
  void Run(const std::string& line);
  void Print(std::string_view text);
  void ShowRows();
  void ShowOptions();

  Platform::Handle<Platform::GameObject> _window;
  Platform::Handle<Platform::TextField> _line;
  Platform::Handle<Platform::Label> _output;
  Platform::Handle<Platform::Label> _sounds;  // lists the playing sounds, if enabled
  Platform::Handle<Ui::ListOf<Ui::Row>> _rows;

  // Set at run time, not by layouts.
  std::optional<StaticDataDrafts> _drafts;
};

}  // namespace Brannick::Development

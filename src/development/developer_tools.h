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

// A small button above all screens, and the window that it opens: a line for commands, what they
// answer, and below it the developers' options, or the commands that begin like the line.
class DeveloperTools : public SceneObject {
 public:
  // Null while there are no screens.
  static StaticDataDrafts* Drafts();
  // Runs a command of the game server, and prints what it answers. By "help" the console also
  // learns the commands.
  static void AskServer(Brannick::ServiceLocator& services, const std::string& command,
                        bool isPrinted = true);

  static void OpenCurrent();

  void Toggle();
  // Opens the window with the line for commands chosen.
  void OpenConsole();
  void Execute();
  // Closes the window first, which is on no picture then.
  void ReportBug();

  // The key opens and closes it as well.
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
  Platform::Handle<Platform::Label> _sounds;  // that play, if somebody wants to see them
  Platform::Handle<Ui::ListOf<Ui::Row>> _rows;

  // At run time.
  std::optional<StaticDataDrafts> _drafts;
};

}  // namespace Brannick::Development

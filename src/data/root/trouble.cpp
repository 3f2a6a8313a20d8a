#include "data/root/trouble.h"

#include <array>

#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "data/tables/binding.h"
#include "framework/core/kernel/code_statics.h"
#include "framework/core/kernel/localization.h"
#include "net/transport/network_exception.h"
#include "services/log/glog.h"

namespace Brannick::Data {
namespace {

struct Sentence {
  std::string_view Tag;
  std::string_view Text;  // used if there is no translation
};

// In the order of the enumerators of Trouble.
constexpr auto kSentences = std::to_array<Sentence>(
    {{"I_TROUBLE_NO_CONNECTION",
      "The server can’t be reached. Please check your internet connection."},
     {"I_TROUBLE_SERVER", "The server is having problems. Please try again in a few minutes."},
     {"I_TROUBLE_DAMAGED_DATA", "Some game data is damaged. It will be downloaded again."},
     {"I_TROUBLE_GAME", "Something went wrong."}});

bool IsOfData(const std::exception_ptr& error) {
  try {
    std::rethrow_exception(error);
  } catch (const Tables::DataParsingException&) {
    return true;
  } catch (...) {
    return false;
  }
}

}  // namespace

Trouble TroubleOf(const std::exception_ptr& error) {
  if (const Net::NetworkRequestException* const failure = Net::AsNetworkException(error)) {
    return failure->StatusCode() ? Trouble::Server : Trouble::NoConnection;
  }
  return IsOfData(error) ? Trouble::DamagedData : Trouble::Game;
}

std::string Explain(const ServiceLocator& services, Trouble trouble, std::string_view details) {
  GLog::Info("Showing an error to the player: " + std::string(details));
  const Sentence& sentence = kSentences[static_cast<size_t>(trouble)];
  Ostrel::Core::ILocalization* const texts =
      services.DataRoot() ? services.DataRoot()->Localization() : nullptr;
  std::string text = texts ? texts->Translate(sentence.Tag, {}) : std::string(sentence.Tag);
  if (text == sentence.Tag) text = sentence.Text;
  if (Ostrel::Core::CodeStatics::EnableDevelopmentTools()) text.append("\n").append(details);
  return text;
}

}  // namespace Brannick::Data

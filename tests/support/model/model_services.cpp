#include "tests/support/model/model_services.h"

#include "data/tables/player/player.h"
#include "data/tables/player/server_state.h"
#include "model/texts/client_strings.h"
#include "platform/scene/game_object.h"

using namespace Brannick;

ModelServices::ModelServices()
    : Runner(Platform::GameObject::Create("Runner")
                 .Add<Ostrel::Vantic::Wrappers::DefaultCoroutineRunner>()),
      Texts(DataRoot.ClientStringsCache(), *Services.LocalData(), Languages, nullptr) {
  Services.SetAudioManager(&Audio);
  Services.SetPanelsManager(&Panels);
  Services.SetCoroutineRunner(&Runner);
  Services.SetLanguageManager(&Languages);
  Services.SetLocalization(&Texts);
  Services.SetStringFormatter(&Formatter);
  Services.SetCurrentPlayer(&Player);
  Services.SetCurrencies(&Currencies);
  DataRoot.SetLocalization(&Texts);
  Logger->TakeLines();
}

void ModelServices::LogIn(const std::string& player) {
  Store<Tables::Player>(player);
  Store<Tables::PlayerLogin>("{Id: " + std::to_string(Written<Tables::Player>(player).Id()) + "}");
  Notify();
}

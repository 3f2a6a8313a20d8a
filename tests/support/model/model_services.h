#pragma once

#include <gtest/gtest.h>

#include <memory>
#include <string>
#include <vector>

#include "framework/core/threading/coroutine_runner.h"
#include "model/items/currencies.h"
#include "model/player/current_player_services.h"
#include "model/texts/language_manager.h"
#include "model/texts/localization.h"
#include "model/texts/string_formatter.h"
#include "tests/support/app_contract/recording_audio.h"
#include "tests/support/app_contract/recording_panels.h"
#include "tests/support/data_root/data_services.h"

// The model's services, on top of those of the data root. `Receive` stores a table as if the server
// had sent it.
struct ModelServices : DataServices {
  ModelServices();

  template <class Table>
  void Receive(const std::string& text) {
    Store<Table>(text);
    Notify();
  }
  // Stores one of several tables that arrive together. Call `Notify` after the last one.
  template <class Table>
  void Store(const std::string& text) {
    EXPECT_TRUE(DataRoot.Store(Table::TypeName, WrittenBytes<Table>(text)));
    _stored.push_back({std::string(Table::TypeName), {}, false});
  }
  void Notify() { DataRoot.NotifyDataUpdated(std::exchange(_stored, {})); }
  // Stores this player and logs him in.
  void LogIn(const std::string& player = "{Id: 1}");

  RecordingAudio Audio;
  RecordingPanels Panels;
  Ostrel::Vantic::Wrappers::DefaultCoroutineRunner& Runner;
  Brannick::Model::LanguageManager Languages{*Services.LocalData(), DataRoot};
  Brannick::Model::Localization Texts;
  Brannick::Model::StringFormatter Formatter{Texts, *Services.ProjectedServerTime()};
  Brannick::Model::CurrentPlayerServices Player{Services};
  Brannick::Model::CurrenciesManager Currencies{Services};

 private:
  std::vector<Brannick::DataUpdatedNotification> _stored;
};

/*
 * Gives the services a grid item factory, a battle data factory and badge actions that belong to
 * the fixture, and loads the sample items, so that a derived test can open its screen right away.
 */
#pragma once

#include "battle/engine/grid/factory_grid_items.h"
#include "battle/setup/start/battle_data_factory.h"
#include "data/tables/static/items.h"
#include "tests/support/app/deed_test.h"
#include "ui/toolkit/badges/badge_actions.h"

// The base of tests for screens on which battles start.
class ModeScreenTest : public DeedTest {
 protected:
  ModeScreenTest() {
    Services.SetFactoryGridItems(&Items);
    Services.SetBattleDataFactory(&_battles);
    Services.SetBadgeActions(&_badges);
    ReceiveSample<Brannick::Tables::StaticItems>();
  }

  Brannick::Core::Battle::FactoryGridItems Items;

 private:
  Brannick::Setup::BattleDataFactory _battles{Services};
  Brannick::Ui::BadgeActions _badges{Services};
};

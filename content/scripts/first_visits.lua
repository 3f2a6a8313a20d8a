-- Explains a screen in a sentence or two when the player opens it for the first time. Each has a
-- tutorial of its own, so that it stays read.

local tutorials = GameMaster.FindGameMaster().ServiceLocator.TutorialManager

local visits = {
  TowerPanel = "Tower",
  Portal = "Portal",
  ArenaRanking = "Arena",
  Missions = "Missions",
  BattleEventPanel = "FightEvent",
  BestScoreEventPanel = "ScoreEvent",
  CollectHeroesEventPanel = "HeroesEvent",
  SummonEventPanel = "SummonEvent",
  SpinEventPanel = "Wheel",
}
for screen, tutorial in pairs(visits) do
  tutorials.Utils:SubscribeOnPanelLoaded(PanelType[screen], function()
    tutorials:StartTutorial(tutorial)
  end)
end

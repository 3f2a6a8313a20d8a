-- Starts the tutorial about the first summon when the player returns from his first victory. Players who are
-- further don't need it. It also ends for players who have already summoned a hero on their own, since their
-- free summon may be gone.

local services = GameMaster.FindGameMaster().ServiceLocator
local tutorials = services.TutorialManager

tutorials.Utils:SubscribeOnPanelLoaded(PanelType.MainScreen, function()
  if services.CurrentPlayer:GetLevelNo(LevelType.Campaign) == 2 then
    tutorials:StartTutorial("Initial2")
  end
end)

tutorials.Utils:SubscribeOnPanelLoaded(PanelType.SummonAnimation, function()
  tutorials:StartTutorial("Initial2", function()
    tutorials:SaveAndStopTutorial("skipped")
  end)
end)

-- Begins its tutorial when the player comes home from his first victory. Who is further doesn't need it,
-- nor does whoever has summoned before on his own: his free summon may be gone.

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

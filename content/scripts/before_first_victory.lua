-- Whoever has won the first level doesn't need its tutorial any more, also if the server never heard that he
-- skipped it. Only its last step is left to whoever ended the game at his victory.

local services = GameMaster.FindGameMaster().ServiceLocator
local tutorials = services.TutorialManager
local lastStep = 12

if services.CurrentPlayer:GetLevelNo(LevelType.Campaign) > 1 then
  tutorials:StartTutorial("Initial", function()
    if tutorials.CurrentTutorialData.StepNo < lastStep then
      tutorials:SaveAndStopTutorial("skipped")
    end
  end)
end

-- Ends the first tutorial for players who have already won the first level, also if the server never heard
-- that they skipped the tutorial. Players who left the game at this victory still play its last step.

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

-- A tutorial step in which the player continues the battle alone until he has won. If he loses, the tutorial
-- ends, since he already knows all that he needs.

local services = GameMaster.FindGameMaster().ServiceLocator
local tutorials = services.TutorialManager
local panels = services.PanelsManager

function OnStart()
  tutorials.ShowBattleHints = true
  tutorials.ShouldWait = true
  tutorials.Utils:WaitUntil(function()
    return panels:IsVisible(PanelType.BattleVictory) or panels:IsVisible(PanelType.BattleDefeat)
  end, function()
    if panels:IsVisible(PanelType.BattleDefeat) then
      tutorials:SaveAndStopTutorial("lost")
    else
      tutorials.ShouldWait = false
    end
  end)
end

-- A step of a tutorial in which the player begins the fight. It ends when the server has let him in,
-- not with his tap: the hand comes back to a fight that was refused, and what is lost on the way is
-- done again. Skipping it ends the tutorial.

local services = GameMaster.FindGameMaster().ServiceLocator
local tutorials = services.TutorialManager
local panels = services.PanelsManager

function OnStart()
  tutorials.HandTag = "BattleStart"
  tutorials.ShouldWait = true
  tutorials:SetShowSkipButton(true)
  tutorials.SkipButton:UpdatePosition(TutorialSkipButtonPosition.TopRight)
  tutorials.Utils:WaitUntil(function()
    return panels:IsVisible(PanelType.Battle)
  end, function()
    local heroes = panels:GetVisiblePanelByType(PanelType.Battle).PlayerHeroesInventory
    heroes.TutorialTeamEditLeaveCallback = function()
      if tutorials.HandTag == "BattleStart" then
        tutorials.ShouldWait = false
      end
    end
  end)
end

function OnFinish()
  tutorials.HandTag = ""
  tutorials.Hand:Deactivate(true)
  tutorials:SetShowSkipButton(false)
end

function OnSkip()
  tutorials:SaveAndStopTutorial("skipped")
end

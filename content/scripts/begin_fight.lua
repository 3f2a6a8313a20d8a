-- A step of a tutorial in which the player begins the fight. It ends when the server has let him in, not
-- with his tap, which may be refused or get lost. Skipping it ends the tutorial.

local services = GameMaster.FindGameMaster().ServiceLocator
local tutorials = services.TutorialManager
local panels = services.PanelsManager

local function EndStep()
  if tutorials.HandTag == "BattleStart" then
    tutorials.ShouldWait = false
  end
end

function OnStart()
  tutorials.HandTag = "BattleStart"
  tutorials.ShouldWait = true
  tutorials:SetShowSkipButton(true)
  tutorials.SkipButton:UpdatePosition(TutorialSkipButtonPosition.TopRight)
  local heroes = panels:GetVisiblePanelByType(PanelType.Battle).PlayerHeroesInventory
  heroes.TutorialTeamEditLeaveCallback = EndStep
  -- A step that was interrupted may be played again when the fight has begun already.
  tutorials.Utils:WaitUntil(function()
    return tutorials.Utils:IsPlayersTurn()
  end, EndStep)
end

function OnFinish()
  tutorials.HandTag = ""
  tutorials.Hand:Deactivate(true)
  tutorials:SetShowSkipButton(false)
end

function OnSkip()
  tutorials:SaveAndStopTutorial("skipped")
end

-- A tutorial step in which the player starts the fight. It doesn't end with his tap on the button, but when
-- the server has accepted the fight, since the request may be refused or get lost. If he skips the step, the
-- tutorial ends.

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
  -- If the step is repeated after an interruption, the fight may have started already.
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

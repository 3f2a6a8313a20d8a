-- A step of a tutorial that tells something about the board (TextTag) and lifts a tile of that kind
-- (Column, Row), if there is one. The player can go on at once: it ends with his next tap on a tile or
-- on "Pause", or when he has had time to read it.

local services = GameMaster.FindGameMaster().ServiceLocator
local tutorials = services.TutorialManager
local panels = services.PanelsManager

function OnStart(config)
  if config["Column"] then
    tutorials.Utils:HighlightTiles(tonumber(config["Column"]), tonumber(config["Row"]))
  end
  local message = TutorialTooltipConfig()
  message.TranslationTag = config["TextTag"]
  message.AnchoredPosition = {X = 0, Y = -440}
  panels:ShowPanel(PanelType.TutorialTooltip, message)
  tutorials.TutorialTag = "GridSlot_"
  tutorials.ShouldWait = true
  tutorials.Utils:WaitSeconds(8, function()
    tutorials.ShouldWait = false
  end)
end

function OnFinish()
  tutorials.TutorialTag = ""
  if panels:IsVisible(PanelType.TutorialTooltip) then
    panels:HidePanel(PanelType.TutorialTooltip)
  end
end

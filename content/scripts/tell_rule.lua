-- A tutorial step that explains a rule of the board while the player goes on playing. It ends with his next
-- tap on a tile or on "Pause", or when he has had time to read the text. The configuration:
--   TextTag       the text
--   Column, Row   a tile to highlight together with its group: the obstacle that the text is about, or tiles
--                 to tap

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

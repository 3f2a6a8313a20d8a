-- A tutorial step in which the player makes one move in a battle. If he skips it, the tutorial ends, and he
-- continues the battle alone. The configuration:
--   Tag           the tile or the hero at which the hand points
--   Column, Row   the tile that is highlighted together with its group
--   Mana          the colour of the hero who gets all his mana, if the move is a skill
--   TextTag       the text
--   Height        how far the text is above the middle of the screen
--   Bomb          a kind of bomb, if the text shows how many tiles make one (Color, MinAmount, MaxAmount)

local services = GameMaster.FindGameMaster().ServiceLocator
local tutorials = services.TutorialManager
local panels = services.PanelsManager

local function Say(config)
  local tooltip = PanelType.TutorialTooltip
  local message = TutorialTooltipConfig()
  if config["Bomb"] then
    tooltip = PanelType.TutorialBlocksTooltip
    message = TutorialBlocksTooltipConfig()
    message.Type = TutorialBlocksTooltipType[config["Bomb"]]
    message.Color = ElementColor[config["Color"]]
    message.MinAmount = tonumber(config["MinAmount"])
    message.MaxAmount = tonumber(config["MaxAmount"])
  end
  message.TranslationTag = config["TextTag"]
  message.AnchoredPosition = {X = 0, Y = tonumber(config["Height"])}
  panels:ShowPanel(tooltip, message)
end

function OnStart(config)
  if not tutorials.Utils:IsPlayersTurn() then
    return -- the battle is over
  end
  if config["Mana"] then
    tutorials.Utils:ChangeHeroMana(100, ElementColor[config["Mana"]])
  else
    tutorials.Utils:HighlightTiles(tonumber(config["Column"]), tonumber(config["Row"]))
  end
  Say(config)
  tutorials.TutorialTag = config["Mana"] and config["Tag"] or "GridSlot_"
  tutorials.HandTag = config["Tag"]
  tutorials.ShouldWait = true
  tutorials:SetShowSkipButton(true)
  tutorials.SkipButton:UpdatePosition(TutorialSkipButtonPosition.TopRight)
end

function OnFinish()
  tutorials.TutorialTag = ""
  tutorials.HandTag = ""
  tutorials:SetShowSkipButton(false)
  for _, tooltip in ipairs({PanelType.TutorialTooltip, PanelType.TutorialBlocksTooltip}) do
    if panels:IsVisible(tooltip) then
      panels:HidePanel(tooltip)
    end
  end
end

function OnSkip()
  tutorials:SaveAndStopTutorial("skipped")
end

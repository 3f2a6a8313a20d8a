-- A tutorial step that shows a message until the player has read it. It can't be skipped. The configuration,
-- of which only TextTag is required:
--   TextTag   the text
--   Height    how far the text is above the middle of the screen
--   Screen    the screen to open first
--   Tooltip   the tooltip for the text, if it isn't the plain one

local services = GameMaster.FindGameMaster().ServiceLocator
local tutorials = services.TutorialManager
local panels = services.PanelsManager

-- Returns whether the main screen has fully appeared after loading. Only then does it get dark, and the
-- message appears.
local function IsScreenBright()
  return not panels.MainScreen or panels.MainScreen:AnimationEnd()
end

local function Say(config)
  local tooltip = PanelType[config["Tooltip"] or "TutorialTooltip"]
  local message = TutorialTooltipConfig()
  message.TranslationTag = config["TextTag"]
  message.ButtonEnabled = true
  message.AnchoredPosition = {X = 0, Y = tonumber(config["Height"] or "0")}
  panels:ShowPanel(tooltip, message)
  tutorials.Utils:WaitUntil(function()
    return not panels:IsVisible(tooltip)
  end, function()
    tutorials.ShouldWait = false
  end)
end

function OnStart(config)
  if config["Screen"] then
    panels:ShowPanel(PanelType[config["Screen"]])
  end
  tutorials.ShouldWait = true
  local isArriving = not IsScreenBright()
  if isArriving then
    tutorials.Blocker:MakeClear()
  end
  tutorials.Utils:WaitUntil(IsScreenBright, function()
    if isArriving then
      tutorials.Blocker:ChangeActive(true)
    end
    Say(config)
  end)
end

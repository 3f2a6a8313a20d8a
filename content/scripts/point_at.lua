-- A tutorial step in which the hand points at one object, and nothing else can be tapped. If the player skips
-- the step, the tutorial ends, since the next steps need what a tap on the object leads to. The
-- configuration, of which only Tag is required:
--   Tag       the object
--   Screen    the screen to open first
--   Tab       the tab of the main screen that contains the object
--   To        the screen that opens after the tap if the server allows it. The step ends when this screen
--             is open, not with the tap, since the server may refuse or be out of reach.
--   TextTag   a text
--   Height    how far the text is above the middle of the screen
--   Skip      "None" if the object only leads on, so that there is nothing to skip
--   Clear     keeps the rest of the screen bright

local services = GameMaster.FindGameMaster().ServiceLocator
local tutorials = services.TutorialManager
local panels = services.PanelsManager

local function SetScrollEnabled(isEnabled)
  local screen = panels.MainScreen
  local summons = screen and screen:FindTab(MainScreenType.Summon)
  if summons then
    screen:SetScrollEnabled(isEnabled)
    summons:SetScrollEnabled(isEnabled)
  end
end

-- Turns off scrolling when the tab has stopped moving, so that the player can't drag the object away. If he
-- has left the tab before that, opens it again.
local function HoldTab(tag, tab)
  tutorials.Utils:WaitUntil(function()
    local screen = panels.MainScreen
    return tutorials.HandTag ~= tag or screen ~= nil and not screen:IsBetweenTabs()
  end, function()
    if tutorials.HandTag == tag and panels.MainScreen.CurrentTab == tab then
      SetScrollEnabled(false)
    elseif tutorials.HandTag == tag then
      panels.MainScreen:OpenTab(tab, false)
      tutorials.Utils:Wait(1, function()
        HoldTab(tag, tab)
      end)
    end
  end)
end

local function Say(config)
  local message = TutorialTooltipConfig()
  message.TranslationTag = config["TextTag"]
  message.AnchoredPosition = {X = 0, Y = tonumber(config["Height"] or "0")}
  panels:ShowPanel(PanelType.TutorialTooltip, message)
end

local function AwaitScreen(screen)
  tutorials.Utils:WaitUntil(function()
    return panels:IsVisible(screen)
  end, function()
    tutorials.ShouldWait = false
  end)
end

-- If the hand points at the button of a tab, ends the step when this tab is open. It may already be open if
-- the player continues after a break.
local function PassOpenTab(tag)
  local tab = tag:match("^Tab_(%a+)$")
  if tab then
    tutorials.Utils:WaitUntil(function()
      local screen = panels.MainScreen
      return tutorials.HandTag ~= tag or screen ~= nil and screen.CurrentTab == MainScreenType[tab]
    end, function()
      if tutorials.HandTag == tag then
        tutorials.ShouldWait = false
      end
    end)
  end
end

function OnStart(config)
  -- If the step is repeated after an interruption, the screen to which it leads may be open already.
  local isThere = config["To"] and panels:IsVisible(PanelType[config["To"]])
  if config["Screen"] and not isThere then
    panels:ShowPanel(PanelType[config["Screen"]])
  end
  tutorials.HandTag = config["Tag"]
  tutorials.ShouldWait = true
  if config["To"] then
    AwaitScreen(PanelType[config["To"]])
  else
    tutorials.TutorialTag = config["Tag"]
  end
  if config["TextTag"] then
    Say(config)
  end
  if config["Clear"] then
    tutorials.Blocker:MakeClear()
  end
  PassOpenTab(config["Tag"])
  SetScrollEnabled(true)
  if config["Tab"] then
    HoldTab(config["Tag"], MainScreenType[config["Tab"]])
  end
  if config["Tag"]:find("^HeroCard_") then
    local heroes = panels:GetVisiblePanelByType(PanelType.Battle).PlayerHeroesInventory
    -- Until the tutorial ends, the player can neither scroll the heroes nor open their large cards.
    heroes:SetScrollVerticalEnabled(false)
    tutorials.ShowHeroCardTooltip = false
  end
  if config["Skip"] ~= "None" then
    tutorials:SetShowSkipButton(true)
    tutorials.SkipButton:UpdatePosition(TutorialSkipButtonPosition.TopRight)
  end
end

function OnFinish()
  tutorials.TutorialTag = ""
  tutorials.HandTag = ""
  tutorials.Hand:Deactivate(true)
  tutorials:SetShowSkipButton(false)
  if panels:IsVisible(PanelType.TutorialTooltip) then
    panels:HidePanel(PanelType.TutorialTooltip)
  end
end

function OnSkip()
  tutorials:SaveAndStopTutorial("skipped")
end

-- A tutorial step that tells the story before the game and then shows the next dialogue, if one is waiting.

local services = GameMaster.FindGameMaster().ServiceLocator
local tutorials = services.TutorialManager
local dialogues = services.DialogueManager
local panels = services.PanelsManager

local function IsTold()
  return not panels:IsVisible(PanelType.Dialogue)
end

local function AwaitDialogue()
  tutorials.ShouldWait = true
  tutorials.Utils:WaitUntil(IsTold, function()
    tutorials.ShouldWait = false
  end)
end

local function TellStory()
  local wasSeen = false
  panels:ShowPanel(PanelType.Intro, nil, function(intro)
    tutorials.Utils:WaitUntil(function()
      local isSeen = panels:IsVisible(PanelType.Intro)
      wasSeen = wasSeen or isSeen
      return not intro or wasSeen and not isSeen
    end, function()
      dialogues:ShowAwaitingDialog()
      AwaitDialogue()
    end)
  end)
end

function OnStart()
  if dialogues.IsAnyDialogInQueue then
    tutorials.ShouldWait = true
    -- At the start of the game, the main screen would close the story while it appears.
    tutorials.Utils:WaitUntil(function()
      return not panels.MainScreen or panels.MainScreen:AnimationEnd()
    end, TellStory)
  elseif not IsTold() then  -- after an interruption, the dialogue may still be open
    AwaitDialogue()
  end
end

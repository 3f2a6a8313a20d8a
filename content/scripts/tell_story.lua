-- A tutorial step that shows the next dialogue of the story, if one is waiting.

local services = GameMaster.FindGameMaster().ServiceLocator
local tutorials = services.TutorialManager
local dialogues = services.DialogueManager

local function IsTold()
  return not services.PanelsManager:IsVisible(PanelType.Dialogue)
end

function OnStart()
  if dialogues.IsAnyDialogInQueue then
    dialogues:ShowAwaitingDialog()
  elseif IsTold() then  -- after an interruption, the dialogue may still be open
    return
  end
  tutorials.ShouldWait = true
  tutorials.Utils:WaitUntil(IsTold, function()
    tutorials.ShouldWait = false
  end)
end

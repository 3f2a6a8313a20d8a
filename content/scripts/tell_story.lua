-- A step of a tutorial that shows the dialogue which is due, if there is one.

local services = GameMaster.FindGameMaster().ServiceLocator
local tutorials = services.TutorialManager
local dialogues = services.DialogueManager

local function IsTold()
  return not services.PanelsManager:IsVisible(PanelType.Dialogue)
end

function OnStart()
  if dialogues.IsAnyDialogInQueue then
    dialogues:ShowAwaitingDialog()
  elseif IsTold() then  -- a step that was interrupted finds it open
    return
  end
  tutorials.ShouldWait = true
  tutorials.Utils:WaitUntil(IsTold, function()
    tutorials.ShouldWait = false
  end)
end

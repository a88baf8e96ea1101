-- What somebody loses or gets, over his head.
local Numbers = {}

function Numbers.Show(actor, damage, isCritical) print(('%s loses %d%s'):format(actor.Name, damage, isCritical and '!' or '.')) end

return Numbers

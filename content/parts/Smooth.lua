-- A smooth curve for clips, through values that are spread evenly over some seconds. Smooth(2, {0, 1, 0}) swings up and
-- back. If the last value is the first one again, the curve can be repeated without a jerk.
return function(seconds, values)
    local keys, last = {}, #values
    local step = seconds / (last - 1)
    for i, value in ipairs(values) do
        local before, after = values[i - 1], values[i + 1]
        if values[1] == values[last] then
            before, after = before or values[last - 1], after or values[2]
        end
        local slope = before and after and (after - before) / (2 * step) or 0
        keys[i] = {(i - 1) * step, value, slope, slope}
    end
    return keys
end

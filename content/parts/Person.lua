-- People of the town, who share their clips and have looks of their own. One file makes the body, another the person:
--
--     people/BakerBody.lua    return require "parts/Person".Body {Coat = "#fff3dc", Hair = "#8a5a3c", Hat = "#ffffff"}
--     people/Baker.lua        return require "parts/Person".Model "Baker"
--
-- There may be a hundred of them at once: some 1,000 triangles each, and no collider, so that a finger reaches the ground behind.
local Model = require "parts/Model"
local Person = {}

-- A look has a Coat, Hair and perhaps Skin, Legs, Apron, a Hat with a brim, a Bun or a Tail of hair, each a colour.
-- Detail = 1 makes the shapes rounder, for somebody who is seen from near and never in crowds.
function Person.Body(look)
    local skin, head, trunk = look.Skin or "#f6cfae", {"Head"}, {"Trunk"}
    local shapes = {
        Detail = look.Detail or 0.3,
        Bones = {
            {"Root", {0, 0, 0}}, {"Trunk", {0, 0.42, 0}, "Root"}, {"Head", {0, 0.9, 0}, "Trunk"}, {"Eyes", {0, 1.1, 0.28}, "Head"},
            {"Arm right", {-0.2, 0.82, 0}, "Trunk"}, {"Arm left", {0.2, 0.82, 0}, "Trunk"},
            {"Leg right", {-0.13, 0.4, 0}, "Root"}, {"Leg left", {0.13, 0.4, 0}, "Root"},
            {"Body", {0, 0.6, 0}, "Trunk"}, {"Socket_Head", {0, 1.5, 0}, "Head"},
        },
        {At = {0, 0.62, 0}, Size = {0.5, 0.7, 0.42}, Color = look.Coat, Bones = trunk, Bright = 0.4},
        {At = {0, 0.42, 0}, Size = {0.62, 0.34, 0.52}, Color = look.Coat, Bones = trunk, Bright = 0.4},
        {At = {0, 1.13, 0}, Size = {0.66, 0.62, 0.6}, Color = skin, Bones = head, Bright = 0.55},
        {At = {0, 1.23, -0.06}, Size = {0.73, 0.56, 0.64}, Color = look.Hair, Bones = head},
    }
    local function add(color, at, size, bones, turn, curl)
        if color then table.insert(shapes, {At = at, Size = size, Color = color, Bones = bones, Turn = turn, Curl = curl}) end
    end
    add("#a8503f", {0, 0.985, 0.262}, {0.12, 0.032, 0.03}, head, nil, 5)
    add(look.Apron, {0, 0.48, 0.2}, {0.38, 0.46, 0.2}, trunk)
    add(look.Bun, {0, 1.52, -0.1}, {0.3, 0.26, 0.3}, head)
    add(look.Tail, {0, 1.02, -0.36}, {0.2, 0.56, 0.2}, head, {-16, 0, 0})
    add(look.Hat, {0, 1.36, -0.02}, {1, 0.07, 1}, head, {-8, 0, 0})
    add(look.Hat, {0, 1.42, -0.04}, {0.6, 0.42, 0.58}, head, {-8, 0, 0})
    for side, name in pairs {[-1] = "right", [1] = "left"} do
        add("#2b2530", {side * 0.13, 1.1, 0.285}, {0.085, 0.125, 0.05}, {"Eyes"}, {0, side * 20, 0})
        add(look.Coat, {side * 0.29, 0.68, 0}, {0.16, 0.36, 0.17}, {"Arm " .. name}, {0, 0, side * 22})
        add(skin, {side * 0.35, 0.51, 0.01}, {0.13, 0.13, 0.13}, {"Arm " .. name})
        add(look.Legs or "#6d5a55", {side * 0.13, 0.17, 0.02}, {0.19, 0.36, 0.23}, {"Leg " .. name})
    end
    return Model.Body(shapes)
end

function Person.Model(name)
    return Object(name) {
        Animation {Clips = {"people/Clips/Ani_Person_Idle_01", "people/Clips/Ani_Person_Run_01", "people/Clips/Ani_Person_Wave_01"}, PlaysAutomatically = true},
        Object "RootBuff" {LocalPosition = {0, 1.75, 0}},  -- names and words over the head hang here
        Object "Shadow" {LocalPosition = {0, 0.04, 0}, LocalRotation = {90, 0, 0}, LocalScale = 0.8, SpriteRenderer {Sprite = "resources/Shapes/Disc", Color = "#20401c48", SortingOrder = -1}},
        Object "Whole Body" {Model.Skin("people/" .. name .. "Body", "monsters/Skin")},
    }
end

return Person

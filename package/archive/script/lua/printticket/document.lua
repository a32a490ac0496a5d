-- A print ticket or a document of print capabilities, written and read by names as keywords.lua has
-- them, whatever prefixes the document uses.

Document = {}
Document.__index = Document

local selection = "xmlns:psf='" .. Keywords.framework .. "'"

-- The condition that the "name" of an element belongs to a namespace. Every element may declare
-- prefixes, and several may stand for one namespace.
local function isIn(prefix)
    return "namespace::*[name()=substring-before(../@name, ':')]='"
        .. Keywords.namespaces[prefix] .. "'"
end

local function isNamed(name)
    local prefix, rest = name:match("^(%w+):(.*)$")
    return string.format("[(@name='%s' or substring-after(@name, ':')='%s') and %s]", rest, rest,
        isIn(prefix))
end

-- The names that the elements at the path have from a namespace, as keywords.lua has them.
local function namesFrom(api, prefix, path)
    local names = api.get_attribute(path .. "[" .. isIn(prefix) .. "]", "name")
    for index, name in ipairs(names) do
        names[index] = prefix .. ":" .. name:match("[^:]*$")
    end
    return names
end

-- `api` is the script module over the document, which stays as it is.
function Document.open(api)
    local self = setmetatable({ api = api, root = "/*", prefixes = {} }, Document)
    api.set_namespace(selection)
    for prefix, uri in pairs(Keywords.namespaces) do
        self.prefixes[prefix] = api.get_prefix(uri)
    end
    return self
end

-- For a document that will be written to: it gets a root element, if it has none, and the
-- declarations that names need.
function Document.prepare(api, root)
    api.set_processiong_instruction()
    local isNew = api.set_element("/", "psf:" .. root, "version", "1", Keywords.framework)
    api.set_namespace(selection)
    for prefix, uri in pairs(Keywords.namespaces) do
        if api.get_prefix(uri) == "" then
            -- Another maker's names may have the prefix already.
            while api.get_uri(prefix) ~= "" do
                prefix = prefix .. "_"
            end
            api.set_attribute("/*", "xmlns:" .. prefix, uri, "")
        end
    end
    local self = Document.open(api)
    self.isNew = isNew
    return self
end

-- The name with the document's own prefix.
function Document:name(name)
    return (name:gsub("^(%w+):", function(prefix) return self.prefixes[prefix] .. ":" end))
end

-- Adds an element and answers its path; it stays the last of its kind for that long.
function Document:add(parent, element, name)
    if name then
        self.api.set_element(parent, "psf:" .. element, "name", self:name(name), Keywords.framework)
    else
        self.api.set_element(parent, "psf:" .. element, Keywords.framework)
    end
    return parent .. "/psf:" .. element .. "[last()]"
end

-- The type follows from the value: a number, or a text, which may be the name of something.
function Document:addValue(parent, value, isName)
    local kind = isName and "xsd:QName" or type(value) == "number" and "xsd:integer" or "xsd:string"
    local path = self:add(parent, "Value")
    self.api.set_attribute(path, self:name("xsi:type"), self:name(kind), Keywords.namespaces.xsi)
    local text = type(value) == "number" and string.format("%d", value) or value
    self.api.set_text(path, isName and self:name(text) or text, "")
end

function Document:addProperty(parent, name, value, isName)
    self:addValue(self:add(parent, "Property", name), value, isName)
end

function Document:pathOf(element, name)
    return "//psf:" .. element .. isNamed(name)
end

-- Of several options the last one counts: earlier releases wrote theirs behind one that they didn't
-- recognise.
function Document:pathOfOption(feature)
    return "(" .. self:pathOf("Feature", feature) .. "/psf:Option)[last()]"
end

-- Nil for a name that is neither the schema's nor the driver's.
function Document:nameAt(path)
    return namesFrom(self.api, "ns0000", path)[1] or namesFrom(self.api, "psk", path)[1]
end

-- The same of all elements of a kind, as a set.
function Document:namesOf(element)
    local names = {}
    for _, prefix in ipairs({ "ns0000", "psk" }) do
        for _, name in ipairs(namesFrom(self.api, prefix, "//psf:" .. element)) do
            names[name] = true
        end
    end
    return names
end

-- Empty when the option at the path has no such property, or one without a value.
function Document:textOfProperty(path, name)
    return self.api.get_text(path .. "/psf:ScoredProperty" .. isNamed(name) .. "/psf:Value")
end

function Document:remove(element, name)
    if not self.isNew then
        self.api.delete_node(self:pathOf(element, name))
    end
end

-- What people read of a feature, an option or a parameter.
function Document:addWording(parent, text)
    if text and text ~= "" then
        self:addProperty(parent, "psk:DisplayName", text)
    end
end

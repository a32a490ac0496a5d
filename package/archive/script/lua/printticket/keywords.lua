-- How the driver's settings are called in print tickets. "psk" stands for the keywords of the print
-- schema, "psf" for its framework, "ns0000" for the driver's own.

Keywords = {}

Keywords.namespaces = {
    psf = "http://schemas.microsoft.com/windows/2003/08/printing/printschemaframework",
    psk = "http://schemas.microsoft.com/windows/2003/08/printing/printschemakeywords",
    ns0000 = "http://schemas.morva.com/2007/printing/keywords",
    xsi = "http://www.w3.org/2001/XMLSchema-instance",
    xsd = "http://www.w3.org/2001/XMLSchema",
}
Keywords.framework = Keywords.namespaces.psf

local function pagesPerSheet(layout)
    return { { "psk:PagesPerSheet", tonumber(layout:match("^%d+")) } }
end

-- Who collates, which the schema doesn't tell.
local function collator(collation)
    return collation == "off" and {} or {
        { "ns0000:collate", collation == "printer" and "printer" or "application" },
    }
end

-- "600" or "1200x600"
local function resolution(value)
    local x, y = value:match("^(%d+)x?(%d*)$")
    return x and {
        { "psk:ResolutionX", tonumber(x) },
        { "psk:ResolutionY", tonumber(y) or tonumber(x) },
    } or {}
end

-- The choices that have keywords of the schema. What an option's list leaves out has a name of the
-- driver's; `properties` tells an option by its values, and `isNameless` by them alone. A feature
-- `within` another refines it. Names that are `turned` mean that the item "rotated" is on, too.
Keywords.features = {
    {
        item = "documentsize",
        name = "psk:PageMediaSize",
        properties = Paper.properties,
        options = {
            a3 = "psk:ISOA3",
            a4 = "psk:ISOA4",
            a5 = "psk:ISOA5",
            a6 = "psk:ISOA6",
            b4jis = "psk:JISB4",
            b5jis = "psk:JISB5",
            ["11x17"] = "psk:NorthAmericaTabloid",
            legal = "psk:NorthAmericaLegal",
            letter = "psk:NorthAmericaLetter",
            executive = "psk:NorthAmericaExecutive",
            ["5.5x8.5"] = "psk:NorthAmericaStatement",
            ["8.5x13"] = "psk:OtherMetricFolio",
            sra3 = "psk:ISOSRA3",
            postcard = "psk:JapanHagakiPostcard",
            com10env = "psk:NorthAmericaNumber10Envelope",
            dlenv = "psk:ISODLEnvelope",
            c5env = "psk:ISOC5Envelope",
            c6env = "psk:ISOC6Envelope",
            custompapersize = "psk:CustomMediaSize",
        },
    },
    {
        item = "orientation",
        name = "psk:PageOrientation",
        options = { portrait = "psk:Portrait", landscape = "psk:Landscape" },
        turned = { portrait = "psk:ReversePortrait", landscape = "psk:ReverseLandscape" },
    },
    {
        item = "standardpages_mediatype",
        name = "psk:PageMediaType",
        options = {
            plain = "psk:Plain",
            bond = "psk:Bond",
            cardstock = "psk:CardStock",
            labels = "psk:Label",
            envelope = "psk:EnvelopePlain",
            transparency = "psk:Transparency",
        },
    },
    {
        item = "standardpages_inputtray",
        name = "psk:JobInputBin",
        options = { autotrayselect = "psk:AutoSelect", bypasstray = "psk:Manual" },
    },
    {
        item = "duplex",
        name = "psk:JobDuplexAllDocumentsContiguously",
        options = {
            off = "psk:OneSided",
            longedgeleftortop = "psk:TwoSidedLongEdge",
            opentoleft = "psk:TwoSidedLongEdge",
            shortedgetoporleft = "psk:TwoSidedShortEdge",
            opentotop = "psk:TwoSidedShortEdge",
        },
    },
    {
        item = "collation",
        name = "psk:DocumentCollate",
        properties = collator,
        options = { off = "psk:Uncollated", on = "psk:Collated", printer = "psk:Collated" },
    },
    {
        item = "layout",
        name = "psk:JobNUpAllDocumentsContiguously",
        properties = pagesPerSheet,
        isNameless = true,
        options = {},
    },
    {
        item = "pageorder",
        name = "psk:PresentationDirection",
        within = "psk:JobNUpAllDocumentsContiguously",
        -- Two pages have one pair of directions, more have another; never are both allowed.
        options = {
            lefttoright = "psk:RightBottom",
            righttoleft = "psk:LeftBottom",
            rightthendown = "psk:RightBottom",
            downthenright = "psk:BottomRight",
            leftthendown = "psk:LeftBottom",
            downthenleft = "psk:BottomLeft",
        },
    },
    {
        item = "staple",
        name = "psk:JobStapleAllDocuments",
        options = {
            off = "psk:None",
            topleft = "psk:StapleTopLeft",
            topright = "psk:StapleTopRight",
            ["2atleft"] = "psk:StapleDualLeft",
            ["2attop"] = "psk:StapleDualTop",
            ["2atcenter"] = "psk:SaddleStitch",
        },
    },
    {
        item = "colorbw",
        name = "psk:PageOutputColor",
        options = { blackandwhite = "psk:Monochrome", color = "psk:Color" },
    },
    {
        item = "resolution",
        name = "psk:PageResolution",
        properties = resolution,
        options = {},
    },
}

-- Numbers that have keywords of the schema. `factor` turns the setting into the ticket's unit. A
-- length has one setting for each unit of measure.
Keywords.parameters = {
    { item = "copies", name = "psk:JobCopiesAllDocuments", factor = 1, unit = "copies" },
}
for _, measure in ipairs({ { "mm", 100 }, { "inch", 254 } }) do
    for _, side in ipairs({ { "width", "Width" }, { "length", "Height" } }) do
        table.insert(Keywords.parameters, {
            item = "custompapersize_" .. side[1] .. "_" .. measure[1],
            name = "psk:PageMediaSizeMediaSize" .. side[2],
            measure = measure[1],
            factor = measure[2],
            unit = "microns",
        })
    end
end

-- The driver's own features and parameters: all else that a DEVMODE keeps, but no secrets.
Keywords.ownFeatures = [[
    jobtype scheduledprint pdldataencrypt rotated custompapersize_unit
    custompapersize_feeddirection printsize reduceenlarge applicationzoom reverseorder slipsheet
    slipsheet_printmode frontcover frontcover_printmode backcover backcover_printmode
    chapterpages chapterpages_printmode bannerpageprint insertseparationsheet
    transparency_mediatype slipsheet_mediatype frontcover_mediatype backcover_mediatype
    chapterpages_mediatype bannerpageprint_mediatype insertseparationsheet_mediatype
    transparency_inputtray slipsheet_inputtray frontcover_inputtray backcover_inputtray
    chapterpages_inputtray bannerpageprint_inputtray insertseparationsheet_inputtray
    standardpages_tabstockprinting booklet drawframeborder edgetoedgeprint punch fold outputtray
    joboffset printqualitypreset imageprocessing dithering text_dithering graphics_dithering
    photo_dithering graphicsmode edgesmoothing tonersaving printalltextasblack
    preventioncopypattern watermark
]]
Keywords.ownParameters = [[
    userid filename documentserver_filename username scheduledprint_hour scheduledprint_minute
    zoomvalue applicationzoomvalue chapterpages_pagenumber insertseparationsheet_percopies
    standardpages_shiftprintposition drvpreventioncopypattern_text chapterpages_setting
]]

-- What keeps a document from other people, with the password that it takes.
Keywords.protections = {
    { item = "jobtype", option = "lockedprint", password = "password" },
    { item = "pdldataencrypt", option = "on", password = "pdldataencrypt_password" },
}
